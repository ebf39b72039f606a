using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// The announcement of what is new in this release, in all languages. Its number is derived from the text, so that a new text is shown once to everybody.
/// </summary>
public static class News
{
    public static BSONObject Settings()
    {
        var texts = new BSONObject(FileIO.readFromSources("Lngs/lng"))["News"];
        var number = texts.Text("EN").Aggregate(17, static (sum, letter) => unchecked(sum * 31 + letter)) & int.MaxValue;
        var announcement = Row.Of(("announcementVersion", number), ("announcementValid", long.MaxValue));
        foreach (var language in Names.Languages) announcement.AddField("announcementMsg" + language, texts.Text(language));
        return Row.Of(("globalStatus", true)).With(("announcement", announcement));
    }
}

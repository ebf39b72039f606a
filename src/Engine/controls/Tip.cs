namespace Quorvel.Engine;

/// <summary>The name of a picture or button that has no text. It is shown when the mouse rests on the object or on something in it.</summary>
public sealed class Tip : Behaviour
{
    /// <summary>The text's key in the language tables.</summary>
    public string Key { get; set; } = "";

    /// <summary>The text itself, such as a player's name. It takes precedence over <see cref="Key"/>.</summary>
    public string Value { get; set; } = "";

    public string Words => Value != "" || Key == "" ? Value : Stage.Screens.Translate(Key);

    /// <summary>
    /// The nearest object with a tip, starting at the given one and going up through its parents. If there is none, the nearest one whose picture
    /// has a name.
    /// </summary>
    internal static SceneObject? Find(SceneObject? item)
    {
        for (var at = item; at is not null; at = at.Parent)
            if (at.Get<Tip>() is { Words: not "" }) return at;
        for (var at = item; at is not null; at = at.Parent)
            if (PictureName(at) != "") return at;
        return null;
    }

    internal static string NameOf(SceneObject item) => item.Get<Tip>() is { Words: { Length: > 0 } words } ? words : PictureName(item);

    private static string PictureName(SceneObject item) => item.Get<Image>() is { SpriteName: not "" } image ? item.Stage.Screens.NameOf(image.SpriteName) : "";
}

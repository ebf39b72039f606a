namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The code of the language that players get if they haven't chosen one.</summary>
    public string clientLng = "EN";

    /// <summary>Whether the game starts in the language that the player last chose or, if he hasn't chosen one, in the system's.</summary>
    public bool allowAutoLng = true;

    /// <summary>The language that the player chose, and its code in the translation service.</summary>
    public string preferLng = "", translationTargetLng = "";

    /// <summary>
    /// The preference that holds the game's language. It can be read before the player's data is loaded, and even if the game can't start.
    /// </summary>
    public const string SpokenLanguage = "language";

    /// <summary>Reads which language the player has chosen. If he hasn't chosen one, he gets <see cref="clientLng"/>.</summary>
    public virtual void dbLngCheck()
    {
        if (!player.HasField("preferLng")) player.SetField("preferLng", clientLng);
        preferLng = player["preferLng"].str;
        translationTargetLng = preferLng switch
        {
            "CN" => "zh-CHS",
            "TW" => "zh-CHT",
            "JP" => "ja",
            "EN" or "DE" or "FR" or "ES" or "RU" or "AR" => preferLng.ToLowerInvariant(),
            _ => translationTargetLng,
        };
    }

    /// <summary>Whether to ask the player to help translate the game into his language. He is asked only once.</summary>
    public virtual bool isTranslationReady() =>
        player.Flag("notice", "n31Finished") && !player.Flag("translationHelped") && preferLng is ("JP" or "DE" or "FR" or "ES" or "RU" or "AR");

    /// <summary>Converts the system's name of a language, such as "zh-TW", to the game's code. Returns "EN" if the game doesn't speak the language.</summary>
    public static string languageCode(string system) => system.ToLowerInvariant().Split('-', '_') switch
    {
        ["zh", .. var rest] => rest.Any(part => part is "tw" or "hk" or "mo" or "hant") ? "TW" : "CN",
        ["ar", ..] => "AR",
        ["fr", ..] => "FR",
        ["de", ..] => "DE",
        ["ja", ..] => "JP",
        ["ru", ..] => "RU",
        ["es", ..] => "ES",
        _ => "EN",
    };
}

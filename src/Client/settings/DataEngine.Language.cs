namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The language of the interface, by its code in the text tables.</summary>
    public string clientLng = "EN";

    /// <summary>The interface speaks the system's language.</summary>
    public bool allowAutoLng = true;

    /// <summary>The language that the player chose, and its code in the translation service.</summary>
    public string preferLng = "", translationTargetLng = "";

    /// <summary>
    /// The key under which this device stores the game's language. It is needed while the game starts, and if it can't start.
    /// </summary>
    public const string SpokenLanguage = "language";

    /// <summary>Gives a player who hasn't chosen a language yet the interface's language.</summary>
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

    /// <summary>The game's code for a language that the system names, such as "zh-TW"; English for one that it doesn't speak.</summary>
    public static string languageCode(string system) => system.Split('-', '_') switch
    {
        ["zh", .. var rest] => rest.Any(part => part is "TW" or "HK" or "MO" or "Hant") ? "TW" : "CN",
        ["ar", ..] => "AR",
        ["fr", ..] => "FR",
        ["de", ..] => "DE",
        ["ja", ..] => "JP",
        ["ru", ..] => "RU",
        ["es", ..] => "ES",
        _ => "EN",
    };
}

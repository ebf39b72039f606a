namespace Quorvel.Client;

public partial class DataEngine
{
    /// <summary>The language of the interface, by its code in the text tables.</summary>
    public string clientLng = "EN";

    /// <summary>The interface speaks the system's language.</summary>
    public bool allowAutoLng = true;

    /// <summary>The language that the player chose, and its code in the translation service.</summary>
    public string preferLng = "", translationTargetLng = "";

    /// <summary>Keeps on this device which language the game speaks, for its start, and for when it can't even begin.</summary>
    public const string SpokenLanguage = "language";

    /// <summary>A player who hasn't chosen a language yet keeps the interface's.</summary>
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

    /// <summary>The player may help to translate the game into his language. He is asked once.</summary>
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

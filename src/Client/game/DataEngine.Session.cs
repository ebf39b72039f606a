using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How a session begins and ends.</summary>
public partial class DataEngine
{
    /// <summary>The language of the interface, by its code in the text tables.</summary>
    public string clientLng = "EN";

    /// <summary>The interface speaks the system's language.</summary>
    public bool allowAutoLng = true;

    public override void OnCreated()
    {
        bcm = new BroadcastManager();
        bcm.init(Object);
    }

    public override void OnEnabled()
    {
        if (allowAutoLng) clientLng = LanguageCode(Stage.Platform.Language);
        lng = new LngManager();
        lng.init(clientLng, this);
        Stage.Screens.Translate = lng.getText;
    }

    /// <summary>Asks the server for a guest account.</summary>
    public virtual void autoRegister() { }

    /// <summary>Ends the session, then the program.</summary>
    public virtual IEnumerator quitGame()
    {
        Stage.Platform.Quit();
        yield break;
    }

    private static string LanguageCode(string system) => system.Split('-', '_') switch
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

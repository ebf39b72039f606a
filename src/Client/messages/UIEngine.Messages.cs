using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The mailbox, and what the server announces.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject messageUI, announcementUI;
    [Scene("messageUI")] public CtlMessageUI ctlMessageUI;

    /// <summary>A letter has come. A gift, a city that is won, and how a war has ended don't wait among the others to be found.</summary>
    internal void tellLetter(XSONObject letter)
    {
        switch (letter.Text("msgType"))
        {
            case "RoundEnded": warEndSignal = true; break;
            case "GemGift": toast(text("MsgGemGiftContent").Replace("[1]", letter.Text("gem")), "green"); break;
            case "CityOccupied": celebrate(text("MsgCityOccupiedContent").Replace("[1]", getCityName(letter.Text("ucid"))), "btnWorld", "victory"); break;
            case "BroWarWon": celebrate(text("MsgBroWarWonTitle"), "btnBrotherhood", "success"); break;
            case "BroWarTied": celebrate(text("MsgBroWarTiedTitle"), "btnBrotherhood", "success"); break;
            case "BroWarLost": toast(text("MsgBroWarLostTitle"), "red", "defeat"); break;
        }
    }
}

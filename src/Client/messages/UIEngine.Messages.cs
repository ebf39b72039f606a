using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The mailbox, and what the server announces.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject messageUI, announcementUI;
    [Scene("messageUI")] public CtlMessageUI ctlMessageUI;

    /// <summary>A city that is won, and how a war has ended, don't wait among the letters to be found.</summary>
    internal void tellGreatNews(XSONObject message)
    {
        var type = message.Text("msgType");
        if (type == "CityOccupied") celebrate(text("MsgCityOccupiedContent").Replace("[1]", getCityName(message.Text("ucid"))), "btnWorld", "victory");
        else if (type == "BroWarLost") toast(text("MsgBroWarLostTitle"), "red", "defeat");
        else celebrate(text($"Msg{type}Title"), "btnBrotherhood", "success");
    }
}

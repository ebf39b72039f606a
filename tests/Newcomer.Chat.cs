using Quorvel.Client;

namespace Quorvel.Tests;

public sealed partial class Newcomer
{
    private long nextGreeting;

    /// <summary>Says hello in the world's chat once a day, when there is nothing else to do.</summary>
    private string Greet()
    {
        if (!game.a.isConnected || game.d.serverTime < nextGreeting) return null;
        nextGreeting = game.d.serverTime + 86_400_000;
        client.UI.setPopupUI(client.UI.chatUI, "");
        client.Advance(0.1);
        client.UI.ctlChatUI.msg = "Hello everybody!";
        client.UI.ctlChatUI.sendMessage();
        client.UI.unsetPopupUI();
        return "greets";
    }
}

using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>
/// A player's name is the code with which he invites others, and each player can accept one invitation. A new account costs nothing, so the inviting player is
/// rewarded only when the invited player's city has begun to grow, and only for a limited number of friends.
/// </summary>
internal sealed class Invitations(World world)
{
    private const int Gems = 20, MostThanks = 10, GrownPalace = 3;

    /// <summary>
    /// In the invited player's record: who is still to be rewarded for the invitation. In the inviting player's record: how often he was rewarded.
    /// </summary>
    private const string Inviter = "inviter", Thanks = "invitationThanks";

    /// <summary>
    /// Accepts the invitation and sends the invited player some gems. Returns false if the code isn't another player's name, or if the player has already
    /// accepted a different invitation.
    /// </summary>
    public bool Follow(Player player, string code)
    {
        var interact = player["interact"];
        if (code == "" || world.Players.Named(code) is not { IsComputer: false } inviter || inviter.Id == player.Id) return false;
        if (interact.Text("invitationCode") is { Length: > 0 } known) return known == inviter.Name;
        player.Change("interact", ("invitationCode", inviter.Name), (Inviter, inviter.Id));
        Give(player, "InvitePlayer", inviter);

        inviter.Change("interact", ("invited", inviter["interact"].Long("invited") + 1));
        inviter.Tell("interact", new BSONObject(1));
        inviter.Tell("invited", inviter["interact"]["invited"]);
        return true;
    }

    public void ThankWhenDue(Player player)
    {
        var interact = player["interact"];
        if (interact[Inviter]?.str is not { } id || player.PalaceLevel < GrownPalace) return;
        interact.RemoveField(Inviter);
        player.Keep("interact");
        if (world.Players.Find(id) is not { } inviter || inviter["interact"].Long(Thanks) is var thanks && thanks >= MostThanks) return;
        inviter.Change("interact", (Thanks, thanks + 1));
        Give(inviter, "AcceptInvitation", player);
    }

    private static void Give(Player player, string message, Player friend) =>
        player.Send(Row.Of(("msgType", message), ("friend", friend.Name), ("rewards", Row.Of(("gem", Gems)))));
}

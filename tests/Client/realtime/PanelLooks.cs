/*
 * Supplies the base class `Looks` with entries that each pair a UI object's name and a label for
 * its state with an action that puts the game into that state. The throne entries that need
 * holders share the extension method below, which builds the table of thrones, while the others
 * change the game's data directly or through helpers.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public class PanelLooks() : Looks(
[
    new("mainButtonsUI", "nobody holds a place", game =>
    {
        foreach (var city in game.Choose(0)["cities"].list) city.SetField("ownerInfo", XSONObject.obj);
    }),
    new("rtsChatUI", "empty", game => game.Talk("World", 0)),
    new("rtsChatUI", "full", game => game.Talk("World", 50)),
    new("rtsChatUI", "not connected", game =>
    {
        game.Talk("World", 12);
        game.a.isConnected = false;
    }),
    new("throneInUI", "free", game => game.thrones = XSONObject.obj),
    new("throneInUI", "held", game => game.Enthrone()),
    new("throneInRTS", "held by the player", game => game.Enthrone(game.u.getPlayerName())),
]);

public static class SampleThrones
{
    /// <summary>Gives each of the world's thrones a holder. The first one goes to the player with the given name.</summary>
    public static void Enthrone(this DataEngine game, string first = "Großmütterchen Ilse")
    {
        string[] names = [first, "花子", "Iron Duchess", "Capitaine Lumière", "Wandering Tom"];
        var positions = game.d.db["gameSettings"]["RTSPositions"].keys.Take(names.Length).ToList();
        // Pairs each position with the name at the same index, so `first` lands on the first key
        // of `RTSPositions`. With fewer than five positions, the last names go unused.
        game.thrones = XSONObject.obj.With(("World", Row.Each(positions, position => Row.Of(
            ("nation", "FR"), ("username", names[positions.IndexOf(position)]), ("palaceLv", 7),
            ("brotherhood", Row.Of(("brotherhoodName", "Keepers of the Lantern"), ("brotherhoodIcon", "bro4"))))).ToXSONObject()));
    }
}

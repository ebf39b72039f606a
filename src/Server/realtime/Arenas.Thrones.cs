using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>Who sits on the thrones of the world and of each nation, and how much stronger that makes his soldiers.</summary>
internal sealed partial class Arenas
{
    private const string Thrones = "thrones";

    private static readonly BSONObject titles = GameSettings.All.Must("RTSPositions");

    /// <summary>How much stronger the player's titles make his soldiers, in percent. In the table, 110 means 10% weaker; here, that counts as -10.</summary>
    public long TitleBonus(string player, string kind)
    {
        var sum = 0L;
        foreach (var throne in thrones.list)
            foreach (var title in throne.keys)
                if (throne.Text(title) == player && titles.Long(title, kind) is var percent) sum += percent > 100 ? 100 - percent : percent;
        return sum;
    }

    /// <summary>For the world and for each nation, the ids of the players who hold its titles.</summary>
    private BSONObject thrones
    {
        get
        {
            if (world.Store.Find(Thrones, "") is { } kept) return kept;
            var none = BSONObject.obj;
            world.Store.Keep(Thrones, "", none);
            return none;
        }
    }

    private BSONObject Throne(string series)
    {
        var throne = thrones[series];
        return Row.Each(throne.Keys().Where(titles.HasField), title => Face(world.Players.Of(throne.Text(title))));
    }

    private BSONObject Face(Player player)
    {
        var face = Row.Of(("nation", player.Nation), ("username", player.Name), ("palaceLv", player.PalaceLevel));
        return world.Brotherhoods.Badge(player.Brotherhood) is { } badge ? face.With(("brotherhood", badge)) : face;
    }

    private void Crown(string series, BSONObject best)
    {
        thrones.SetField(series, best);
        world.Store.Keep(Thrones, "", thrones);
    }
}

using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>The world's council: the leading brotherhoods and the policies that they set in force.</summary>
internal sealed class Council
{
    private readonly World world;

    public Council(World world)
    {
        this.world = world;
        world.Do(() =>
        {
            if (Tree is null) world.Store.Keep("council", "", new TreePattern(world.Now).Expand(Tables.Text("council.json")));
        });
    }

    public BSONObject Tree => world.Store.Find("council", "");
}

namespace Quorvel.Server;

/// <summary>The chat: groups of players, their newest messages, and a lasting connection for each client.</summary>
internal sealed class ChatLink(World world)
{
    public async Task Serve(Connection connection)
    {
        while (await connection.Read(TimeSpan.FromMinutes(2)) is not null)
        {
        }
        _ = world;
    }
}

using Quorvel.Client;

namespace Quorvel.Server;

/// <summary>What a client asks for.</summary>
internal sealed record Request(Session Session, BSONObject Body)
{
    /// <summary>The player who asks, his password proven; null at services that anybody may call.</summary>
    public Player Player { get; init; }

    /// <summary>The field's text, "" when it's missing.</summary>
    public string Text(string field) => Body[field]?.str ?? "";

    /// <summary>The field's number, 0 when it's missing.</summary>
    public long Number(string field) => Body[field]?.n ?? 0;

    /// <summary>The field's tree, an empty one when it's missing.</summary>
    public BSONObject Tree(string field) => Body[field] is { isContainer: true } tree ? tree : new BSONObject(TreeNode.Type.OBJECT);
}

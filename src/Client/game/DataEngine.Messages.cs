namespace Quorvel.Client;

/// <summary>The player's mailbox.</summary>
public partial class DataEngine
{
    /// <summary>Throws away what is too old or too much; true when it did.</summary>
    public virtual bool trimMessages() => false;
}

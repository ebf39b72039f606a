namespace Quorvel.Client;

/// <summary>The arena's opponents.</summary>
public class CtlArenaMatchUI : GameBehaviour
{
    /// <summary>New opponents have come; the screen waits for some.</summary>
    public bool dataReceieved, pullingData;
}

namespace Quorvel.Client;

/// <summary>The player's place in the arena.</summary>
public class CtlArenaUI : GameBehaviour
{
    public bool needUpdate;
}

namespace Quorvel.Client;

/// <summary>The scene's object "Root" has this behavior, but it does nothing.</summary>
public class Play : GameBehaviour;

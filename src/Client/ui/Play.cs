namespace Quorvel.Client;

/// <summary>An empty behavior of "Root". Nothing in the game uses it.</summary>
public class Play : GameBehaviour;

namespace Quorvel.Client;

/// <summary>Stands on "Root" for buttons and screens that ask for it, and does nothing.</summary>
public class Play : GameBehaviour;

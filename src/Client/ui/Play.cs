namespace Quorvel.Client;

/// <summary>Does nothing. It is on "Root" for buttons and screens that ask for it.</summary>
public class Play : GameBehaviour;

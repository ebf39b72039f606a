namespace Quorvel.Client;

/// <summary>Opens and closes screens and turns the game state into texts and images. It stands on "Root", beside the game state.</summary>
public partial class UIEngine : GameBehaviour;

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The game state and its operations.</summary>
public partial class DataEngine : Behaviour;

namespace Quorvel.Client;

/// <summary>The marches to the chosen place of the real-time map, and the way to a new one.</summary>
public class RTSLocationDeploy : GameBehaviour;

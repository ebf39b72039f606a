namespace Quorvel.Client;

/// <summary>All about the chosen place of the real-time map.</summary>
public class RTSLocationInfo : GameBehaviour;

namespace Quorvel.Client;

/// <summary>What makes a march arrive sooner.</summary>
public class RTSMarchAccelerate : GameBehaviour;

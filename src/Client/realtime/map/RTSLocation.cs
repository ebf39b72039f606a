namespace Quorvel.Client;

/// <summary>A place of the real-time map.</summary>
public class RTSLocation : GameBehaviour
{
    public string locationID;
}

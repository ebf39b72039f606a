namespace Quorvel.Client;

/// <summary>Leads from the real-time map back to the city.</summary>
public class RTSQuit : GameBehaviour
{
    public virtual void quit() => u.exitRTSSignal = true;
}

namespace Quorvel.Client;

/// <summary>Lets any button click.</summary>
public class CtlAudioDelegate : GameBehaviour
{
    public virtual void click() => u.ctlAudio.click();
}

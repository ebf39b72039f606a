namespace Quorvel.Client;

/// <summary>Gives any button the sound of a click.</summary>
public class CtlAudioDelegate : GameBehaviour
{
    public virtual void click() => u.ctlAudio.click();
}

namespace Quorvel.Client;

/// <summary>The tutorial's notices.</summary>
public class CtlNoticeUI : GameBehaviour
{
    /// <summary>The key of the notice that was shown last.</summary>
    public string activeIndex = "";

    public virtual void startNotice(string notice) { }
    public virtual void finishNotice(string notice) { }
    public virtual void finishAndStartNotice(string finished, string started) { }
}

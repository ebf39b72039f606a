namespace Quorvel.Client;

/// <summary>The tutorial's notices.</summary>
public class CtlNoticeUI : GameBehaviour
{
    /// <summary>The key of the notice that was shown last.</summary>
    public string activeIndex = "";
}

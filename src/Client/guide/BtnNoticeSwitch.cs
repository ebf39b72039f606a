namespace Quorvel.Client;

/// <summary>
/// Lets a button or an animation start and finish the guide's notices. The notices are either given as parameters or set in the screen's file, as
/// <see cref="startIndex"/> and <see cref="finishIndex"/>.
/// </summary>
public class BtnNoticeSwitch : GameBehaviour
{
    public string finishIndex = "", startIndex = "";

    /// <summary>Whether the methods have any effect at the moment.</summary>
    protected virtual bool applies => true;

    protected CtlNoticeUI ctlNoticeUI => u.ctlNoticeUI;

    public virtual void startNotice()
    {
        if (names(startIndex, "startIndex empty ")) ctlNoticeUI.startNotice(startIndex);
    }

    public virtual void startNotice(string index)
    {
        if (names(index, "index empty @startNotice")) ctlNoticeUI.startNotice(index);
    }

    public virtual void finishNotice()
    {
        if (names(finishIndex, "finishIndex empty ")) ctlNoticeUI.finishNotice(finishIndex);
    }

    public virtual void finishNotice(string index)
    {
        if (names(index, "index empty @finishNotice")) ctlNoticeUI.finishNotice(index);
    }

    public virtual void finishAndStartNotice() => finishAndStartNotice(finishIndex, startIndex);

    public virtual void finishAndStartNotice(string finIndex, string staIndex)
    {
        if (applies) ctlNoticeUI.finishAndStartNotice(finIndex, staIndex);
    }

    public virtual void finishActiveNotice()
    {
        if (applies) ctlNoticeUI.finishActiveNotice();
    }

    private bool names(string index, string fault)
    {
        if (!applies) return false;
        if (string.IsNullOrEmpty(index)) xDebug.LogError(fault + index);
        return !string.IsNullOrEmpty(index);
    }
}

/// <summary>Does the same as <see cref="BtnNoticeSwitch"/>, but only while a certain notice is the active one.</summary>
public class BtnNoticeConditionSwitch : BtnNoticeSwitch
{
    public string conditionIndex = "";

    protected override bool applies => ctlNoticeUI.activeIndex == conditionIndex;

    /// <summary>
    /// Finishes the notice "n5" if it is active. If none of the guide's tasks is open now, opens the screen of the daily tasks. Otherwise, starts
    /// the open task's notice, unless "n5" has just been finished.
    /// </summary>
    public virtual void openGuideDetails()
    {
        finishNotice("n5");
        var key = i.getAvaiableGuideTask();
        if (key == Task.DailyReward) u.dailyTaskUI.Active = true;
        else if (key != "" && BtnGuideDetails.noticeOf(key) is { } notice) startNotice(notice);
    }
}

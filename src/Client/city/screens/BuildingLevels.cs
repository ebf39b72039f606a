using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A row for one level of the shown building. It is dimmed until the building has reached that level.</summary>
public abstract class CtlBuildingLevel : GameBehaviour
{
    [Scene] public Image icon;
    [Scene] public Text title, desc;

    /// <summary>The row's place in the list, counted from 0.</summary>
    public int row;

    protected int lv => row + 1;

    public override void OnEnabled()
    {
        if (i.d?.db is null) return;
        var reached = u.getBuildingLvNumberByBID(u.activeBuildingID) >= lv;
        icon.Color = reached ? Pressable.Available : Pressable.Unavailable;
        show(reached);
    }

    protected abstract void show(bool reached);
}

/// <summary>What spies can do from the row's level on. Until the building has reached that level, the row shows the level and a question mark instead.</summary>
public class CtlSpyInfo : CtlBuildingLevel
{
    protected override void show(bool reached)
    {
        icon.Sprite = u.getSpySkillImageByLv("lv" + lv);
        title.Value = reached ? u.getSpySkillNameByLv("lv" + lv) : "?";
        desc.Value = reached ? u.getSpySkillDescByLv("lv" + lv) : "Lv. " + lv;
    }
}

/// <summary>What the intelligence bureau knows from the row's level on.</summary>
public class CtlIntelligenceInfo : CtlBuildingLevel
{
    protected override void show(bool reached)
    {
        title.Value = "Lv. " + lv;
        desc.Value = u.getIntelligenceDescByLv(lv.ToString());
    }
}

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The stages of honor and their groups, both numbered from 1. The last stage and the last group have no upper limit.</summary>
public partial class UIEngine
{
    public virtual bool isHonorStageMax(int index) => honor(index + 1) is null;
    public virtual string getHonorStageSection(int index) => range(honor(index), isHonorStageMax(index));
    public virtual string getHonorStageRewardNr(int index) => getNumberText(i.getHonorStageRewardNr(index));
    public virtual string getHonorStageLimitNr(int index) => getNumberText(i.getHonorStageLimitNr(index));
    public virtual Sprite getHonorStageIcon(int index) => getSprite("Honor" + index);

    public virtual bool isHonorGroupMax(int index) => honor("group" + (index + 1)) is null;
    public virtual string getHonorGroupSection(int index) => range(honor("group" + index), isHonorGroupMax(index));
    public virtual string getHonorGroupTitle(int index) => text("HonorGroup" + index);

    public virtual int getCurrentHonorStageNr() => i.getCurrentHonorStageNr();
    public virtual Sprite getCurrentHonorStageIcon() => getHonorStageIcon(getCurrentHonorStageNr());
    public virtual int getCurrentHonorGroupNr() => i.getCurrentHonorGroupNr();
    public virtual string getCurrentHonorGroupTitle() => getHonorGroupTitle(getCurrentHonorGroupNr());

    /// <summary>The name of the player's group and his stage in it: each group has three stages, I, II and III.</summary>
    public string getCurrentHonorStageTitle() => getCurrentHonorGroupTitle() + " " + new string('I', (getCurrentHonorStageNr() - 1) % 3 + 1);

    private XSONObject honor(int stage) => honor(stage.ToString());
    private XSONObject honor(string name) => i.d.db.At("gameSettings", "honorControl", name);

    private static string range(XSONObject row, bool open) => row.Int("min") + (open ? "+" : " - " + row.Int("max"));
}

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What honor brings, stage by stage.</summary>
public class CtlHonorStageUI : GameBehaviour
{
    [Scene("title")] public Text titleText;
}

/// <summary>The heading of a group of stages.</summary>
public class CtlHonorGroup : GameBehaviour
{
    /// <summary>The group's number, from 1.</summary>
    public int index;

    [Scene("groupTitle")] public Text titleText;
    [Scene("range")] public Text rangeText;

    public override void OnEnabled() => updateUI();

    public virtual void updateUI()
    {
        titleText.Value = u.getHonorGroupTitle(index);
        rangeText.Value = u.getHonorGroupSection(index);
    }
}

/// <summary>A stage: the honor that it requires, its extra loot, and the most loot that one battle can give.</summary>
public class CtlHonorStageItem : GameBehaviour
{
    /// <summary>The stage's number, from 1.</summary>
    public int index;

    [Scene("icon")] public Image iconImage;
    [Scene("range")] public Text rangeText;
    [Scene("reward")] public Text rewardText;
    [Scene("limit")] public Text limitText;
    [Scene("rewardTitle")] public Text rewardTitleText;
    [Scene("limitTitle")] public Text limitTitleText;

    /// <summary>Marks the player's own stage.</summary>
    [Scene] public SceneObject here;

    public override void OnEnabled() => updateUI();

    public virtual void updateUI()
    {
        iconImage.Sprite = u.getHonorStageIcon(index);
        rangeText.Value = u.getHonorStageSection(index);
        rewardText.Value = u.getHonorStageRewardNr(index);
        limitText.Value = u.getHonorStageLimitNr(index);
        here.Active = u.getCurrentHonorStageNr() == index;
    }
}

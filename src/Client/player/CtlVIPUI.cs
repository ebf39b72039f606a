using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's VIP level, his progress toward the next one, and the bonuses of each level.</summary>
public class CtlVIPUI : GameBehaviour
{
    [Scene("title")] public Text titleText;
    [Scene("processBar")] public Image processBarImage;
    [Scene("desc")] public Text descText;

    /// <summary>The bonuses of the displayed level and, next to them, those of the level after it.</summary>
    [Scene] public VIPBonuses thisLevel, nextLevel;
    [Scene] public SceneObject minusBtn, plusBtn;

    /// <summary>The displayed level, and the player's own.</summary>
    public int lvIndex, playerVIPLv;

    public override void OnEnabled()
    {
        lvIndex = playerVIPLv = i.getVIPLevel();
        updateDesc();
    }

    public virtual void updateDesc()
    {
        titleText.Value = "VIP Lv. " + lvIndex;
        processBarImage.Fill = lvIndex < playerVIPLv ? 1 : lvIndex > playerVIPLv ? 0 : Math.Max(0, i.getVIPProcess());
        descText.Value = lvIndex < playerVIPLv ? u.getVIPDescBeforeCurrentLv() : u.getVIPDescAfterCurrentLv(lvIndex + 1);
        thisLevel.Show(lvIndex);
        nextLevel.Object.Active = lvIndex < DataEngine.HighestVIPLevel;
        if (lvIndex < DataEngine.HighestVIPLevel) nextLevel.Show(lvIndex + 1);
        minusBtn.Active = lvIndex > 1;
        plusBtn.Active = lvIndex < DataEngine.HighestVIPLevel;
    }

    public virtual void minus() => turnTo(lvIndex - 1);
    public virtual void plus() => turnTo(lvIndex + 1);

    private void turnTo(int lv)
    {
        lvIndex = Math.Clamp(lv, 1, DataEngine.HighestVIPLevel);
        updateDesc();
    }
}

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The tile that opens the arena.</summary>
public class CtlArenaOpenUI : LockedTile
{
    /// <summary>The screen that this tile opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject arenaStanding;
    [Scene("arenaPlace")] public Text arenaPlaceText;

    protected override string neededLevel => "arenaUnlockPalaceLv";

    /// <summary>Shows the player's rank or, until it is known, how many of today's remaining attacks cost only time sand.</summary>
    public override void updateUI()
    {
        base.updateUI();
        arenaStanding.Active = unlocked;
        var (made, cheap) = i.getArenaAttacks();
        arenaPlaceText.Value = i.arenaMatchData is { } offer
            ? i.lng.getText("ArenaStands").Replace("[1]", u.getNumberText(offer.Long("arenaRank")))
            : i.lng.getText("ArenaLeft").Replace("[1]", Math.Max(0, cheap - made).ToString());
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way into the arena.</summary>
public class CtlArenaOpenUI : LockedTile
{
    /// <summary>What it opens.</summary>
    public SceneObject targetUI;

    [Scene] public SceneObject arenaStanding;
    [Scene("arenaPlace")] public Text arenaPlaceText;

    protected override string neededLevel => "arenaUnlockPalaceLv";

    /// <summary>The player's place; until he has seen it, how often he may attack.</summary>
    public override void updateUI()
    {
        var (offer, left) = (i.arenaMatchData, i.getArenaAttacksLeft());
        arenaStanding.Active = unlocked && (offer is not null || left > 0);
        arenaPlaceText.Value = offer is null ? i.lng.getText("BroWarChanceLeft") + ": " + left
            : i.lng.getText("ArenaStands").Replace("[1]", u.getNumberText(offer.Long("arenaRank")));
    }

    protected override void open() => u.setPopupUI(targetUI, "");
}

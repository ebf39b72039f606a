using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// What a quest asks for, how far the player has come, and whether he can work on it right now. The main display suggests only quests that he can work on.
/// </summary>
public readonly struct QuestTerms(DataEngine i, string key)
{
    /// <summary>The type of building for each <see cref="target"/> that stands for a building's level, such as "bankLv".</summary>
    private static readonly Dictionary<string, string> buildings = UIEngine.BuildingTypes.ToDictionary(static type => Building.counter(type, "Lv"));

    private readonly XSONObject row = i.getQuestInfo(key);

    /// <summary>Whether the quest is still in the table of quests. A new version of the game may have removed it.</summary>
    public bool exists => row is not null;

    public string kind => row.Text("category");
    public string target => row.Text("targetObj");
    public int wanted => row.Int("targetLv");

    public int reached => Math.Clamp(i.tk.progressOf(row), 0, wanted);

    /// <summary>The type of building that the quest asks for; null for other quests.</summary>
    public string building => kind is "buildings" or "guide" ? buildings.GetValueOrDefault(target) : null;

    /// <summary>The id of the scroll, the civilization or the strategy that the quest names; "" for other quests.</summary>
    public string thing => kind switch
    {
        "scrolls" => NumberedIDs.Scrolls[number],
        "compoundScrolls" => NumberedIDs.CompoundScrolls[number],
        "civilizations" => CivilizationTerms.NameOf(number),
        "strategy" => target,
        _ => "",
    };

    public bool canBeDone => kind switch
    {
        "buildings" => canRaise(building) && (building == "Palace" || !takesFromPalace(i, price)),
        "guide" when target == "palaceLv" => canRaise(building),
        "scrolls" => i.canActivateScroll("scroll", thing),
        "compoundScrolls" => i.canActivateScroll("compoundScroll", thing),
        "civilizations" => new CivilizationTerms(i, thing).met,
        "strategy" => new StrategyTerms(i, thing) is { isOpen: true, met: true } && i.checkStrategyUpgradeVacancy(),
        "battles" => canFight && target switch
        {
            // The better the barracks, the harder the historic battles. Other opponents are about as strong as the player's army.
            "campaignBattleCount" => i.isAICampaignAvaiable() && i.hasHalfArmy,
            "matchBattleCount" => i.isAttackStaminaEnough(),
            _ => true,
        },
        "gloryMedals" => canFight && i.isAttackStaminaEnough(),
        "interact" when target == "broBattleCount" => hasPlace && canFight && i.isBrotherhoodInWar() && i.checkBroWarChance(),
        _ => exists && hasPlace,
    };

    /// <summary>Whether the game has the screen on which the quest is done. Without it, the quest isn't listed.</summary>
    public bool hasPlace => kind switch
    {
        "interact" => brotherhoodPlace is not null,
        "council" => i.u.councilUI is not null,
        _ => true,
    };

    /// <summary>The screen on which the player does a brotherhood quest: he joins a brotherhood, donates to it, or fights in its wars.</summary>
    public SceneObject brotherhoodPlace => target switch
    {
        "broDonation" => i.u.donationUI,
        "broBattleCount" => i.u.broWarUI,
        _ => i.u.broInfoUI,
    };

    /// <summary>Whether the player can go to battle now. Somebody who has never done so may not want to.</summary>
    private bool canFight => i.isQuestFinished(CtlNormal.GoToBattle) && i.nobodyToFight is null && !i.u.isFighting;

    private int number => int.Parse(target, CultureInfo.InvariantCulture);

    /// <summary>
    /// Whether paying a price would delay the next level of the palace: the player already has at least half of the material for that
    /// level, and wouldn't have enough after paying.
    /// </summary>
    internal static bool takesFromPalace(DataEngine i, long price) => i.bestBuilding("Palace") is { } palace && !palace.Flag("upgrading")
        && new UpgradeTerms(i, "Palace", palace.Int("lv") + 1) is { exists: true, hasPlayerLv: true } next
        && 2 * i.held("material") >= next.price && i.held("material") - price < next.price && i.d.db.Long("playerInfo", "material", "maxPoints") >= next.price;

    private long price => i.bestBuilding(building) is { } best ? new UpgradeTerms(i, building, best.Int("lv") + 1).price : new BuildTerms(i, building).price;

    private bool canRaise(string type) => i.bestBuilding(type) is { } best
        ? !best.Flag("upgrading") && i.getBuildingUpgradeQuota() > 0 && new UpgradeTerms(i, type, best.Int("lv") + 1).met
        : new BuildTerms(i, type) is { hasRoom: true, hasPalace: true, canPay: true };
}

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The city's battle button. While the player can't fight, it looks disabled, and a press says why.</summary>
public class BtnBattleOpenUI : GameBehaviour, IPointerDown
{
    public SceneObject battleUI;
    public string taskIndex = "", finishNotice = "", startNotice = "";

    public bool unitCountCheck, barrackLvCheck, battlingCheck;

    public override void OnFrame()
    {
        if (!i.enableFrameUpdate) return;
        Check();
        Get<Image>().Color = barrackLvCheck && unitCountCheck && battlingCheck && u.canShowButtons && i.itemCacheBuilt ? Pressable.Available : Pressable.Unavailable;
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (!i.enableFrameUpdate) return;
        Check();
        if ((!barrackLvCheck ? "BattleNeedBarrack" : !unitCountCheck ? "BattleNeedTroop" : !battlingCheck ? "BattleNeedWait" : null) is { } reason)
        {
            u.toast(i.lng.getText(reason), "red");
        }
        else
        {
            u.setPopupUI(battleUI, "");
            i.finishTask(taskIndex);
            u.ctlNoticeUI?.finishAndStartNotice(finishNotice, startNotice);
        }
    }

    private void Check()
    {
        barrackLvCheck = i.hasBarracks;
        battlingCheck = !u.isFighting;
        // A player who has sent all his soldiers to a battle map or a city of the world gets back there through this button, even if they have fallen.
        unitCountCheck = i.isInArena || i.nobodyToFight is null || i.hasArmyAway;
    }
}

/// <summary>Pays for a search and looks for an opponent among all players.</summary>
public class BtnBattleFindMatch : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if ((i.nobodyToFight ?? (i.isMatchTSEnough() ? null : "DeployPlayerTSHint")) is { } reason)
        {
            u.toast(i.lng.getText(reason), "red");
            return;
        }
        i.searchMatch();
        u.waiting = true;
        i.analysisEvent("FindMatch", "", "", 1);
    }
}

/// <summary>Looks for an opponent in the enemy brotherhood. Does nothing if the player has used up his attacks.</summary>
public class BtnBroMemberSearchBattle : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (i.d.db.Int("brotherhood", "members", i.d.uuid, "chanceLeft") < 1) return;
        u.waiting = true;
        i.broMemberSearchBattle();
    }
}

/// <summary>Asks the server to find a brotherhood to fight.</summary>
public class BtnBroSearchBattle : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        i.d.db["brotherhood"].SetField("warStatus", BroWarStatus.Searching);
        i.r.getRandomBrotherhoodMatch(BSONObject.obj);
    }
}

/// <summary>Covers the stamina chest while the player can't claim it. A press says how much more stamina he has to spend first.</summary>
public class BtnStaminaHint : GameBehaviour, IPointerDown
{
    public virtual void OnPointerDown(PointerEvent pointer)
    {
        var left = i.getStaminaToReward();
        u.toast(left > 0 ? i.lng.getText("StaminaChest").Replace("[1]", left.ToString()) : i.lng.getText("StaminaChestsOpen"), "normal");
    }
}

/// <summary>Closes the battle screen without a fight. Some kinds of battles then open another screen, such as the arena's list of opponents.</summary>
public class BtnLeaveBattle : BtnClosePopupUI
{
    public override void OnPointerDown(PointerEvent pointer)
    {
        u.ctlBattleUI.resetOppID();
        base.OnPointerDown(pointer);
        if (i.getBattleKind(u.ctlBattleUI.mode).home is { } home) u.setPopupUI(home, "");
    }
}

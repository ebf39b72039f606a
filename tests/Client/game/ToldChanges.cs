/*
 * Stands in for Sync in tests and writes down which changes the game reports instead of preparing
 * them for sending. Each setter appends one word to a shared list, in the order of the calls and
 * with repetitions. A test reads the list through ToString and empties it with Clear between two
 * checks.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Lists the changes that the game wants to send with the next heartbeat.</summary>
public sealed class ToldChanges : Sync
{
    private readonly List<string> told = [];

    public override void setKingData() => told.Add("KingData");
    public override void setKingshipBuff() => told.Add("KingshipBuff");
    public override void setArenaData() => told.Add("ArenaData");
    public override void setDailyRewards() => told.Add("DailyRewards");
    public override void setPVPData() => told.Add("PVPData");
    public override void setDailyTaskData() => told.Add("DailyTaskData");
    public override void setExpedition() => told.Add("Expedition");
    public override void setPlayerItems() => told.Add("PlayerItems");
    public override void setBuff() => told.Add("Buff");
    public override void setUnits() => told.Add("Units");
    public override void setBuilding() => told.Add("Buildings");
    public override void setIntel() => told.Add("Intel");
    public override void setStrategy() => told.Add("Strategies");
    public override void setCivilizations() => told.Add("Civilizations");
    /// <summary>
    /// Scrolls, compound scrolls and items are listed by index alone, so the text doesn't tell
    /// which of the three methods was called.
    /// </summary>
    public override void setScroll(string index) => told.Add(index);
    public override void setCompoundScroll(string index) => told.Add(index);
    public override void setItem(string index) => told.Add(index);

    /// <summary>
    /// Runs the action at once, so its effects are visible as soon as the call returns.
    /// </summary>
    public override void follow(Action send) => send();

    public override void hurry()
    {
    }

    public void Clear() => told.Clear();

    public override string ToString() => string.Join(' ', told);
}

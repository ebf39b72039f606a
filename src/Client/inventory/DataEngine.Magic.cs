namespace Quorvel.Client;

/// <summary>Magic has an effect on the whole army, or on the city, for a few hours. It costs gems.</summary>
public partial class DataEngine
{
    private const int LastMagic = 17, FirstInBattle = 4;
    private const long MagicTime = 4 * Hour;

    /// <summary>The scrolls that are magic: soldiers learn nothing from them.</summary>
    private static readonly string[] magicScrolls = [.. Enumerable.Range(1, LastMagic).Select(static number => "scroll" + number)];

    /// <summary>How much longer the magic has an effect, in milliseconds. This is always 0 for "scroll3", which has no countdown.</summary>
    public virtual long getMagicCountdown(string scrollIndex)
    {
        var number = getNumberFromString(scrollIndex);
        if (number is < 1 or > LastMagic) xDebug.LogError("unknown scrollid from getMagicCountdown");
        var until = number switch
        {
            1 or 2 => player.Long("timeSand", "doubleUntil"),
            >= FirstInBattle and <= LastMagic => d.db.Long("buff", Names.Magics[number - FirstInBattle], "until"),
            _ => 0,
        };
        return Math.Max(0, until - d.serverTime);
    }

    public virtual int getMagicGemCost(string scrollIndex) => 100;

    public virtual bool checkMagicGemCost(string scrollIndex) => player.Long("gem") >= getMagicGemCost(scrollIndex);

    /// <summary>Whether the magic can be cast at this hour: "scroll1" needs the night, and "scroll2" the day.</summary>
    internal bool isMagicHour(string scrollIndex) => scrollIndex switch { "scroll1" => !dayOrNight(), "scroll2" => dayOrNight(), _ => true };

    /// <summary>Charges the player for magic. Other scrolls cost no gems.</summary>
    public virtual void magicAct(string scrollIndex, int scrollLv)
    {
        if (getNumberFromString(scrollIndex) <= LastMagic) decGem(getMagicGemCost(scrollIndex));
    }

    /// <summary>
    /// Called once a second. Ends magic one second after its time is up. When the game has just started, no magic ends before the
    /// city has received what it produced while the game was closed.
    /// </summary>
    public virtual void checkMagicEnd()
    {
        if (t is { offlineFinished: false }) return;
        var (magics, ended) = (d.db.At("buff"), false);
        foreach (var name in Names.Magics)
        {
            if (magics.Int(name, "valid") == 0 || !isOver(magics.Long(name, "until"))) continue;
            magics[name].SetField("valid", 0);
            ended = true;
        }
        if (ended) sync.setBuff();
        if (player.Long("timeSand", "doubleUntil") is > 0 and var until && isOver(until))
        {
            player["timeSand"].SetField("doubleUntil", 0);
            syncLocalDB();
        }

        bool isOver(long end) => d.serverTime - end >= 1000;
    }

    private XSONObject useMagic(string scrollIndex, int number)
    {
        if (!isMagicHour(scrollIndex)) return answered(false, lng.getText(scrollIndex + "Refused"));
        var isLonger = false;
        lock (Database.gate)
        {
            if (number < FirstInBattle)
            {
                var (effect, end) = number == 3 ? (player["goldenEra"], "timeUntil") : (player["timeSand"], "doubleUntil");
                effect.SetField(end, (effect.Long(end) is > 0 and var until ? until : d.serverTime) + MagicTime);
            }
            else
            {
                var magic = d.db["buff"][Names.Magics[number - FirstInBattle]];
                isLonger = magic.Int("valid") != 0;
                magic.Set(("until", (isLonger ? magic.Long("until") : d.serverTime) + MagicTime), ("valid", 1));
            }
            magicAct(scrollIndex, 1);
            sync.setBuff();
        }
        syncLocalDB();
        // Battles are fought on the server, so it has to know about the magic at once.
        sync.hurry();
        return answered(true, isLonger ? lng.getText("MagicLonger").Replace("[1]", lng.getText(scrollIndex + "Name")) : lng.getText(scrollIndex + "Cast"));
    }
}

namespace Quorvel.Client;

/// <summary>The heart of the city: it hands out time sand and stamina, and its level opens everything else.</summary>
public class Palace : Building
{
    /// <summary>Seconds since the last point of stamina, and the number of seconds from one point to the next.</summary>
    public float staminaTimer, staminaRec;

    private float staminaPause => i.d.db.Int("gameSettings", "pvpControl", "staminaRecMin") * 60f;

    protected override bool countsHighest => false;

    public override void OnStarted() => (staminaTimer, staminaRec) = (0, staminaPause);

    public override void timerUpdate()
    {
        // While the city is in view, time always runs at normal speed. While the battle map is open instead, a strike there may slow time down.
        if (u is not { BuildingUICanvas.Covered: true }) Stage.Clock.Scale = 1;
        if (isDue(ref timer, 1)) checkAutoProduce();
        // The palace sometimes appears before the server has sent this setting.
        if (staminaRec <= 0) staminaRec = staminaPause;
        if (staminaRec <= 0 || !isDue(ref staminaTimer, staminaRec)) return;
        staminaRec = staminaPause;
        i.incStamina(1);
    }

    public virtual void checkAutoProduce()
    {
        if (record.Int("lv") >= 1) i.earn("timeSand", output(1, i.bm.getTimesandProductBuff()));
    }

    protected override bool isUpgradeDue(XSONObject record) => record.Flag("upgrading") && i.d.serverTime >= record.Long("upgradeUntil");

    protected override void onLevel(int lv, XSONObject row) => i.reachPalaceLevel(lv, row);
}

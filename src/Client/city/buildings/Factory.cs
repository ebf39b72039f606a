/*
 * Earns material every three seconds, starting at a random point within the first interval.
 */
namespace Quorvel.Client;

/// <summary>Makes the material that everything is built from.</summary>
public class Factory : Building
{
    public override void OnStarted() => timer = Stage.Random.NextSingle() * 3;

    public override void timerUpdate()
    {
        if (isDue(ref timer, 3)) checkAutoProduce();
    }

    public virtual void checkAutoProduce()
    {
        if (record.Int("lv") < 1) return;
        // A level with an "auto" of 100 pays 5 each time before the bonus, which makes 100 a
        // minute.
        i.earn("material", output(20, i.bm.getMaterialProductBuff()));
        showIncome("material");
    }

    protected override void addWork(XSONObject made) => made.AddField("auto", 100);
}

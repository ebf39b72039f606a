using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows the battle under way: two armies whose soldiers fall, and each star as it is won. Until the server has fought it, both stand.
/// </summary>
public class CtlBattleCourse : GameBehaviour
{
    /// <summary>The part of the battle after which a wound closes.</summary>
    private const float Wound = 0.05f;

    [Scene] public FightingArmy ownArmy, enemyArmy;
    [Scene] public Text enemyName;

    /// <summary>The marks below the enemy's army, from the first to the third. The last parts of each are its sparks and the star itself.</summary>
    [Scene] public SceneObject starMarks;

    [Scene("battleCourse")] public Animator field;

    private XSONObject report;
    private float seen;

    /// <summary>Less than 0 until something was shown.</summary>
    private int stars;

    /// <summary>A battle that a window hides makes no sound.</summary>
    private bool isWatched => stars >= 0 && u.activePopupUI is null && !u.RTSUI.Active;

    public override void OnEnabled()
    {
        stars = -1;
        Begin(null);
        for (var at = 0; at < starMarks.Children.Count; at++) starMarks.Children[at].Anchor = Anchor.At(i.getStarRate(at + 1) / 100f, 0.5f);
        OnFrame();
    }

    public override void OnFrame()
    {
        if (i.getRunningReport() is var running && running != report) Begin(running);
        var course = new BattleCourse(i, report, seen);
        seen = course.Passed;
        if (ownArmy.Show(course.OwnLeft(), course.OwnLeft(Wound), course.OwnStruck)) Tell(ownArmy, enemyArmy);
        if (enemyArmy.Show(course.EnemyLeft(), course.EnemyLeft(Wound), course.EnemyStruck)) Tell(enemyArmy, ownArmy);
        if (course.Stars is var won && won != stars) ShowStars(won);
    }

    /// <param name="running">Null until the server has fought: nobody knows yet whom the army meets.</param>
    private void Begin(XSONObject running)
    {
        (report, seen) = (running, 0);
        enemyName.Value = enemyName.Get<Tip>().Value = report is null ? "" : u.getEnemyName(report);
        ownArmy.Enlist(report is null ? i.d.db["units"] : report.At("attackerUnits"), report.At("unitsLost"));
        enemyArmy.Enlist(report.At("defenderUnits"), report.At("defenderUnitsLost"));
    }

    private void Tell(FightingArmy struck, FightingArmy by)
    {
        if (!isWatched) return;
        struck.Strike(by);
        Stage.Sound.PlayOnce("clash");
    }

    private void ShowStars(int won)
    {
        for (var at = 0; at < starMarks.Children.Count; at++)
        {
            var star = starMarks.Children[at].Children[^1];
            if (star.Active == at < won) continue;
            star.Active = at < won;
            if (star.Active && isWatched) Run(Land(star, starMarks.Children[at].Children[^2]));
        }
        stars = won;
    }

    /// <summary>The star falls on its mark, and the field shakes.</summary>
    private IEnumerator Land(SceneObject star, SceneObject sparks)
    {
        star.Get<Animator>().Play("StarWon");
        yield return Wait.Seconds(0.25);
        if (!Object.ActiveInScene) yield break;
        sparks.Active = false;
        sparks.Active = true;
        field.Play("Shaken");
        Stage.Sound.PlayOnce("star");
    }
}

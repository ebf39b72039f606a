using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows the battle under way: two armies whose soldiers fall, and each star as it is won. Until the server has fought the battle, nobody falls.
/// </summary>
public class CtlBattleCourse : GameBehaviour
{
    /// <summary>How long a fresh loss stays marked in an army's bar, as a share of the whole battle.</summary>
    private const float Wound = 0.05f;

    [Scene] public FightingArmy ownArmy, enemyArmy;
    [Scene] public Text enemyName;

    /// <summary>
    /// The marks of the three stars, below the enemy's army. The last two children of each mark are its sparks and the star itself.
    /// </summary>
    [Scene] public SceneObject starMarks;

    [Scene("battleCourse")] public Animator field;

    private XSONObject report;
    private float seen;

    /// <summary>The number of stars on show; -1 before anything was shown.</summary>
    private int stars;

    /// <summary>Whether the player can see the battle. It makes no sound while a window hides it.</summary>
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

    /// <param name="running">The battle's report; null until the server has sent it. Until then, the enemy's army is unknown.</param>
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

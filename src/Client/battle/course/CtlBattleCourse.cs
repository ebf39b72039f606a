using System.Collections;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Shows the battle that runs: two armies that fall, and each star as it is won. Until the server has fought it, both stand.</summary>
public class CtlBattleCourse : GameBehaviour
{
    /// <summary>So much of the battle later a wound closes.</summary>
    private const float Wound = 0.05f;

    [Scene] public FightingArmy ownArmy, enemyArmy;
    [Scene] public Text enemyName;

    /// <summary>Below the enemy's army, from the first to the third. The last parts of each are its sparks and the star itself.</summary>
    [Scene] public SceneObject starMarks;

    [Scene("battleCourse")] public Animator field;

    private XSONObject report;
    private float seen;

    /// <summary>Less than 0 until something was shown.</summary>
    private int stars;

    /// <summary>Nobody hears a battle that a window hides.</summary>
    private bool isWatched => stars >= 0 && u.activePopupUI is null && !u.RTSUI.Active;

    public override void OnEnabled()
    {
        (report, stars) = (null, -1);
        enemyName.Value = "";
        for (var at = 0; at < starMarks.Children.Count; at++) starMarks.Children[at].Anchor = Anchor.At(1 - i.getStarRate(at + 1) / 100f, 0.5f);
        OnFrame();
    }

    public override void OnFrame()
    {
        if (i.getRunningReport() is var running && running != report)
        {
            (report, seen) = (running, 0);
            enemyName.Value = report is null ? "" : u.getEnemyName(report);
        }
        var course = new BattleCourse(i, report, seen);
        seen = course.Passed;
        Show(ownArmy, course.OwnLeft(), course.OwnLeft(Wound));
        Show(enemyArmy, course.EnemyLeft(), course.EnemyLeft(Wound));
        if (course.Stars is var won && won != stars) ShowStars(won);
    }

    private void Show(FightingArmy army, float left, float before)
    {
        if (!army.Show(left, before) || !isWatched) return;
        army.Strike();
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

    /// <summary>It falls on its mark, and the field shakes.</summary>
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

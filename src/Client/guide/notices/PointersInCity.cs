using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Points at the barracks, wherever they are. A press on the notice presses the barracks.</summary>
public class CtlNotice7 : NoticeOfBuilding
{
    protected override SceneObject building => u.barrackObj;

    public virtual void clickBarrack() => click();
}

/// <summary>Points at the palace. Also finishes any work on the lab, so that the palace's next level can begin.</summary>
public class CtlNotice20 : NoticeOfBuilding
{
    protected override SceneObject building => u.palaceObj;

    public override void OnEnabled()
    {
        // If the lab isn't being upgraded, "upgradeUntil" must stay 0. Otherwise the lab would gain a level for nothing.
        if (u.evolutionLabObj?.Get<Building>() is { } lab && i.d.db["buildings"][lab.buildingID] is { } record && record.Long("upgradeUntil") != 0) record.SetField("upgradeUntil", 10);
    }

    public virtual void clickPalace() => click();
}

/// <summary>Words about the new palace. They are in the half of the view in which it doesn't stand.</summary>
public class WordsOnPalace : NoticePointer
{
    private const float Aside = 172;

    public override void OnEnabled() => lift = u.palaceObj is { } palace && palace.ScreenPoint().Y < Stage.View.Height / 2 ? Aside : -Aside;
}

public abstract class NoticeOfBuilding : NoticePointer
{
    private SceneObject standing;

    protected override bool needsThing => true;

    protected abstract SceneObject building { get; }

    protected override SceneObject find()
    {
        if (standing is not { Destroyed: false }) standing = building;
        return standing is not null && canPress(standing) ? standing : null;
    }

    /// <summary>A small building's picture doesn't fill the upper part of its object, so the frame around the building leaves that part out.</summary>
    protected override float top => standing.Get<CtlBuildingAnimation>()?.activeSprite.Sprite is { } picture ? 1 - picture.Drawn.Top / picture.Height : 1;

    /// <summary>The frame also goes around the building's name and, below the name, the time that its upgrade still takes.</summary>
    protected override float overhang =>
        standing.Get<CtlBuildingAnimation>() is { } shown ? Math.Max(below(standing, shown.namePanel), below(standing, shown.upgradePanel)) : 0;

    protected void click() => building?.Get<CtlBuildingAnimation>().OnPointerUp(Stage.Pointer.Event);
}

/// <summary>Points at the "Yes" button of a new building.</summary>
public class CtlNoticeBuildConfim : NoticePointer
{
    [Scene("temp/TempYes")] public SceneObject tmpYes;

    protected override bool wordsBelow => true;
    protected override bool needsThing => true;

    protected override SceneObject find() => canPress(tmpYes) ? tmpYes : null;
}

/// <summary>
/// Points at open ground near the middle of the view, large enough for any building. The hand keeps pointing at it while the player drags the land, until
/// that ground leaves the view.
/// </summary>
public class NoticeOfGround : NoticePointer
{
    private const float Step = 40;

    /// <summary>Extra space around the place, so that a player who presses next to its middle can still build there.</summary>
    private const float Aim = 40;

    [Scene("buildingUI/groundSpot")] public SceneObject spot;

    private bool chosen;
    private Vector2 largest;

    protected override bool wordsBelow => true;
    protected override bool needsThing => true;

    public override void OnEnabled()
    {
        chosen = false;
        largest = default;
        foreach (var type in UIEngine.BuildingTypes)
            if ((type != "Palace" || u.palaceObj is null) && u.getBuildingSpriteByType(type) is var picture) largest = Vector2.Max(largest, new Vector2(picture.Width, picture.Height));
    }

    protected override SceneObject find()
    {
        if (!spot.ActiveInScene) return null;
        if (!chosen || !isFree(spot.ScreenPoint(), 0)) chosen = choose(Aim) || choose(0);
        return chosen ? spot : null;
    }

    private bool choose(float aim)
    {
        var middle = new Vector2(Stage.View.Width, Stage.View.Height) / 2;
        for (var ring = 0; ring < 12; ring++)
            for (var at = 0; at < Math.Max(1, 6 * ring); at++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau * at / Math.Max(1, 6 * ring));
                var place = middle + new Vector2(cos, sin) * ring * Step;
                if (!isFree(place, aim)) continue;
                spot.Position = u.buildingCamera.ScreenToWorld(new Vector3(place, 0));
                return true;
            }
        return false;
    }

    private bool isFree(Vector2 place, float aim)
    {
        if (!isOpen(place, u.ctlBackLayer.Object)) return false;
        var (ground, size) = (u.buildingCamera.ScreenToWorld(new Vector3(place, 0)), largest + new Vector2(aim));
        return Vector3.Distance(u.ctlBackLayer.propose(ground, size), ground) < 1 && new OpenGround(u, size).IsOpen(ground);
    }
}

using System.Numerics;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A march on the battle map. It moves by the server's time, and disappears by itself when it has arrived.</summary>
public class RTSMarchAnim : GameBehaviour
{
    /// <summary>The distance from the road to the middle of the army's medal.</summary>
    private const float IconHeight = 25;

    /// <summary>Armies on the same road that are closer to each other than this, in map units, would hide each other.</summary>
    private const float Close = 30;

    private static readonly SKColorF Own = new(0, 0.85f, 0, 1), Brotherhood = new(1, 1, 0, 1), Other = new(0.79f, 0, 0, 1);

    [Scene("mask")] public SceneObject maskTrans;
    [Scene("obj1")] public SceneObject obj1Trans;
    [Scene("obj2")] public SceneObject obj2Trans;
    [Scene("obj1")] public MarchDashes image1;
    [Scene("obj2")] public MarchDashes image2;
    [Scene("unitIcon")] public SceneObject unitTrans;
    [Scene("unitIcon")] public MarchMedal unitImage;

    /// <summary>"player" for the player's own march, "bro" for his brotherhood's, or "other".</summary>
    public string marchType;

    /// <summary>The march's record from the arena's data.</summary>
    public XSONObject sourceData;

    /// <summary>The type of the soldier on the medal. Of all types in the army, it's the one with the largest population per soldier.</summary>
    public string targetType;
    public int targetPhase;

    public float distance, forwardAngle;

    /// <summary>How far the dashes move in a thirtieth of a second, in map units.</summary>
    public float step = 1;

    public long startTime, duration;

    private RTSMarchContainer band => field ??= Object.GetInParents<RTSMarchContainer>();

    private float progress => u.rtsMap.share(startTime, duration);

    /// <summary>Begins the march. If this is called again on the way, the march follows the new times.</summary>
    public virtual void initObjs(float dis, float angle, string type, XSONObject data)
    {
        (marchType, sourceData, forwardAngle) = (type, data, angle);
        image1.Color = image2.Color = type switch { "player" => Own, "bro" => Brotherhood, _ => Other };
        if (distance != dis) layDashes(dis);
        startTime = data.Long("startTime");
        duration = data.Long("channelMarchEnd") - startTime;
        selectUnitType();
        unitImage.Medal = type switch { "player" => "marchOwn", "bro" => "marchBro", _ => "marchOther" };
        unitImage.Flag = data.Text("nation");
        unitImage.IsBeaten = data.Flag("retreats");
        unitImage.Number = u.getNumberText(data.At("units")?.list.Sum(unit => unit.Long("own")) ?? 0);
        var isMirrored = angle is > 90 and < 270;
        unitTrans.LocalEuler = unitTrans.LocalEuler with { Y = isMirrored ? -180 : 0 };
        unitTrans.LocalPosition = new Vector3(-distance / 2, isMirrored ? -IconHeight : IconHeight, 0);
        for (unitImage.Row = 0; isRowTaken();) unitImage.Row++;
        moveOn(progress);
    }

    /// <summary>Whether another medal nearby already has the same <see cref="MarchMedal.Row"/>. Friends may have sent armies at the same moment.</summary>
    private bool isRowTaken() => band is not null && band.Object.Children.Any(item => item != Object && item.Get<RTSMarchAnim>() is { sourceData: not null } other
        && other.unitImage.Row == unitImage.Row && Math.Abs(other.progress - progress) * distance < Close);

    public virtual void selectUnitType()
    {
        var first = sourceData.At("units")?.list.Where(unit => unit.HasField("unitType"))
            .MaxBy(unit => i.getUnitPopulationByTypePhase(unit.Text("unitType"), unit.Int("unitPhase")));
        (targetType, targetPhase) = (first.Text("unitType"), first.Int("unitPhase"));
        unitImage.Sprite = first is null ? u.getSprite("unitAll") : u.getUnitImageByTypePhase(targetType, targetPhase);
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (sourceData is null) return;
        var way = step * seconds * u.fps;
        run(obj1Trans, way);
        run(obj2Trans, way);
        var share = progress;
        if (share >= 1) Object.Destroy();
        else moveOn(share);
    }

    private void layDashes(float dis)
    {
        distance = dis;
        maskTrans.Size = obj1Trans.Size = obj2Trans.Size = new Vector2(dis, 3);
        obj1Trans.LocalPosition = Vector3.Zero;
        obj2Trans.LocalPosition = new Vector3(-dis, 0, 0);
    }

    /// <summary>Moves one of the two rows of dashes, which follow each other. When a row has left the road, it begins again behind the other.</summary>
    private void run(SceneObject dashes, float way)
    {
        var x = dashes.LocalPosition.X + way;
        dashes.LocalPosition = new Vector3(x < distance ? x : x - 2 * distance, 0, 0);
    }

    private void moveOn(float share)
    {
        var x = (Math.Max(0, share) - 0.5f) * distance;
        unitTrans.LocalPosition = unitTrans.LocalPosition with { X = x };
        unitImage.Foot = new Vector2(x, band?.RoadAt(x) ?? 0);
        image1.Head = image2.Head = x;
    }
}

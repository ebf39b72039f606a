using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// Shows a plane that flies in from beyond a corner of the window, follows a curve toward its target, launches its missile, and flies on until it is out of
/// sight. Then the plane and this component's own object are removed.
/// </summary>
public class AnimFlight : GameBehaviour
{
    /// <summary>
    /// The two angles at which a plane is level. If it leans to one side, the angle rises from 0. If it leans to the other side, the angle falls from 360.
    /// </summary>
    private const float Level = 0, FullTurn = 360;

    /// <summary>The most by which a plane's speed is multiplied when it flies steeply up or down.</summary>
    private const float MostSpeed = 2;

    public SceneObject flighter;
    public Vector3 startPointer, tangentPointer1, endPointer;

    /// <summary>How far the plane moves in each frame after the curve, when it flies straight on.</summary>
    public Vector3 straightVector;

    public Camera rtsOverlayCamera;

    /// <summary>The plane's heading, in degrees.</summary>
    public float rotationAngle;
    public Bezier bezier;

    /// <summary>
    /// In degrees: how much the plane's lean changes in each frame, the largest and the smallest angle of the lean, and how far the plane leans in a curve.
    /// </summary>
    public float leanStep, leanMax, leanMin, leanGap = 45;
    public int leanDirection;

    /// <summary>
    /// How many seconds the plane has flown, the share of the curve that it has covered, and how many seconds the whole curve takes.
    /// </summary>
    public float engineTimer, percent, curveTotalTime = 2.5f;
    public bool inited;
    public string flightName;
    public int fixedZ = -200;

    /// <summary>How far the curve swings out: at most offsetRatio times the window's size, and at least minOffsetRatio times that maximum.</summary>
    public float minOffsetRatio = 0.2f, offsetRatio = 2;

    public float lineStartPercent = 0.75f, lineSpeed = 13, percentStep = 0.01f, launchPercent = 0.55f;
    public float s1X, s1Y, s1Z, s2X, s2Y, s2Z, s3X, s3Y, s3Z;
    public bool missileLaunched;
    public string missileName, expName;
    public bool allowInvisibleDetect, invisible;
    public float invisibleTimer;
    public SoundSource audioSource;

    private float lean;

    public override void OnEnabled()
    {
        rtsOverlayCamera ??= u.rtsOverlayCamera;
        percent = 0;
    }

    /// <summary>Starts a flight along the curve that s1, s2 and s3 describe, to try it out.</summary>
    public virtual void testWithPos()
    {
        (startPointer, tangentPointer1, endPointer) = (new Vector3(s1X, s1Y, s1Z), new Vector3(s2X, s2Y, s2Z), new Vector3(s3X, s3Y, s3Z));
        bezier = new Bezier(startPointer, tangentPointer1, default, endPointer);
        initP2(flightName);
    }

    public virtual void init(Vector3 endPos, string planeName, string missName, string exp)
    {
        (missileName, expName) = (missName, exp);
        endPointer = endPos with { Z = fixedZ };
        var (screen, w, h) = (rtsOverlayCamera.WorldToScreen(endPointer), rtsOverlayCamera.PixelWidth, rtsOverlayCamera.PixelHeight);
        xDebug.LogError($"目标点世界位置 {endPointer} screenspace 长度 {w} 高度 {h}");
        var start = new Vector3(screen.X >= 0.5f * w ? -0.1f * w : 1.1f * w, screen.Y >= 0.5f * h ? -0.1f * h : 1.1f * h, screen.Z);
        startPointer = rtsOverlayCamera.ScreenToWorld(start) with { Z = fixedZ };
        xDebug.LogError($"出发点屏幕位置 {start} 出发点世界座标 {startPointer}");
        var half = (endPointer - startPointer) / 2;
        var (right, up) = (swing(), swing());
        tangentPointer1 = new Vector3(half.X + right * w * offsetRatio, half.Y + up * h * offsetRatio, 0);
        xDebug.LogError($"tangentPointer 相对于起点的偏移 {tangentPointer1}");
        bezier = new Bezier(startPointer, tangentPointer1, default, endPointer);
        initP2(planeName);
    }

    public virtual void initP2(string name)
    {
        var next = bezier.GetPointAtTime(0.05f);
        rotationAngle = calcRotationAngle(startPointer, next);
        xDebug.LogError($"初始方向角度 {rotationAngle} 初始位置 {startPointer} nextPos {next}");
        var way = endPointer - startPointer;
        var side = MathF.Sign(way.X * tangentPointer1.Y - way.Y * tangentPointer1.X);
        leanStep = side == 0 ? 0 : leanGap / (curveTotalTime * 0.5f * u.fps);
        (leanMin, leanMax, leanDirection, lean) = side switch
        {
            > 0 => (FullTurn - leanGap, FullTurn, -1, FullTurn - 1),
            0 => (Level, Level, 1, Level),
            _ => (Level, leanGap, 1, Level),
        };
        xDebug.LogError($" 倾斜角度 leanStep {leanStep} leanMax {leanMax}");
        flighter = u.Launch("RTS/" + name, startPointer);
        flighter.LocalEuler = new Vector3(lean, 0, rotationAngle);
        audioSource = flighter.Get<SoundSource>();
        (engineTimer, percent, percentStep, inited, missileLaunched, straightVector) = (0, 0, 0.01f, true, false, default);
        var alert = rtsOverlayCamera.Get<AnimCameraEffect>();
        alert.isCameraAlert = true;
        alert.alertColor = AnimExplosion.IsFriendly(expName) ? new(0, 1, 0, 0) : new(1, 0, 0, 0);
    }

    public virtual void checkInvisible()
    {
        if (!allowInvisibleDetect || flighter is null or { Destroyed: true }) return;
        var (at, w, h) = (rtsOverlayCamera.WorldToScreen(flighter.Position), rtsOverlayCamera.PixelWidth, rtsOverlayCamera.PixelHeight);
        invisible = at.X < -0.3f * w || at.X > 1.3f * w || at.Y < -0.3f * h || at.Y > 1.3f * h;
    }

    public override void OnDisplayFrame(float seconds)
    {
        if (!inited) return;
        seconds *= Stage.Clock.Scale;
        engineTimer += seconds;
        percent = engineTimer / curveTotalTime;
        if (flighter.Destroyed)
        {
            if (Get<AnimMissile>() is not { missileInited: true }) Object.Destroy();
            return;
        }
        if (percent >= launchPercent && !missileLaunched)
        {
            missileLaunched = true;
            Get<AnimMissile>().init(flighter.Position, endPointer with { Z = 50 }, missileName, expName);
        }
        if (percent < lineStartPercent) followCurve(seconds * u.fps);
        else flyStraight(seconds);
    }

    public virtual float calcRotationAngle(Vector3 startPos, Vector3 endPos) => MathF.Atan2(endPos.Y - startPos.Y, endPos.X - startPos.X) * 57.29578f;

    /// <param name="frames">How many of the game's frames have passed. It can be less than one, because the display may have a higher frame rate.</param>
    private void followCurve(float frames)
    {
        var place = bezier.GetPointAtTime(percent);
        flighter.LocalPosition = place;
        rotationAngle = calcRotationAngle(place, bezier.GetPointAtTime(percent + percentStep));
        if (percent > 0.5f) levelOut(frames);
        else
        {
            xDebug.LogError($" test eulerAngles.x{lean}");
            lean = Math.Clamp(lean + leanStep * leanDirection * frames, leanMin, leanMax);
        }
        turn(rotationAngle);
    }

    private void flyStraight(float seconds)
    {
        allowInvisibleDetect = true;
        checkInvisible();
        if (invisible)
        {
            invisibleTimer += seconds;
            audioSource?.Volume -= 0.08f * seconds * u.fps;
            if (invisibleTimer >= 2)
            {
                flighter.Destroy();
                invisible = false;
                return;
            }
        }
        if (straightVector == default)
        {
            var heading = flighter.LocalEuler.Z;
            straightVector = straightWay(heading);
            xDebug.LogError($" 直线距离 旋转角度 z {heading} straightVector {straightVector}");
        }
        flighter.LocalPosition += straightVector * seconds * u.fps;
        levelOut(seconds * u.fps);
        turn(flighter.LocalEuler.Z);
    }

    /// <summary>
    /// How far a plane moves in a frame when it flies straight on. Its horizontal speed is the same at each heading, so the more steeply it flies up or
    /// down, the faster it is. MostSpeed limits that.
    /// </summary>
    private Vector3 straightWay(float heading)
    {
        var slope = MathF.Tan(float.DegreesToRadians(heading));
        var way = heading switch
        {
            90 => Vector3.UnitY,
            270 => -Vector3.UnitY,
            > 90 and < 270 => new Vector3(-1, -slope, 0),
            _ => new Vector3(1, slope, 0),
        };
        return way * lineSpeed * Math.Min(1, MostSpeed / way.Length());
    }

    private void levelOut(float frames) => lean = leanDirection < 0 ? Math.Min(FullTurn, lean + leanStep * frames) : Math.Max(Level, lean - leanStep * frames);

    private void turn(float heading) => flighter.LocalEuler = new Vector3(lean, flighter.LocalEuler.Y, heading);

    private float swing()
    {
        var drawn = Stage.Random.NextSingle() * 2 - 1;
        return MathF.Abs(drawn) >= minOffsetRatio ? drawn : drawn < 0 ? -minOffsetRatio : minOffsetRatio;
    }
}

using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What the player sees of a building and does with it: it is placed, moved and pressed, and it tells its name and what goes on.</summary>
public partial class CtlBuildingAnimation : GameBehaviour, IPointerDown, IPointerUp, IPointerDrag
{
    private const int LongestLine = 16;

    /// <summary>With more buildings, names may cover their neighbours' roofs: where they would, each tells its level only, until it is pointed at or chosen.</summary>
    private const int NamedBuildings = 12;

    /// <summary>Of the bars below a building: short ones hold the time alone.</summary>
    private const float LongBar = 168, Bar = 112, ShortBar = 76, BarHeight = 18, BarEnds = 14, LineHeight = 14;

    private static readonly Vector2 NameFrame = new(18, 5);

    /// <summary>Of a level that stands without its building's name.</summary>
    private const float LevelWidth = 44;

    [Scene] public Image plot, growth;
    [Scene] public Particles income;
    [Scene("activeChild")] public Image activeSprite;
    [Scene("activeChild")] public Animator anim;
    [Scene] public SceneObject namePanel, upgradePanel, workPanel;
    [Scene("namePanel")] public Panel nameBack;
    [Scene("panels")] public Layer panelLayer;
    [Scene("buildingName")] public Text buildingNameText;
    [Scene("countdown")] public Text countdownText;
    [Scene("ctProcess")] public Image ctProcessImage;
    [Scene("workCountdown")] public Text workCountdownText;
    [Scene("workProcess")] public Image workProcessImage;

    /// <summary>A new building that the player hasn't confirmed yet.</summary>
    public bool buildingInit;

    /// <summary>It knows what it shows.</summary>
    public bool initFinished;

    public bool isUpgrading;

    public string buildType, buildName, buildingID;
    public int buildLv;

    /// <summary>Material paid for a new building.</summary>
    public int buildPrice;

    public XSONObject buildingPointer;

    private Building building;
    private OverlapBox ground;
    private string namedIn, waitsFor;
    private bool isBrief, isCrowded;

    /// <summary>Of its whole name, with the level.</summary>
    internal Vector2 nameSize { get; private set; }

    /// <summary>As <see cref="RoomForNames"/> has found.</summary>
    internal bool hasRoomForName;

    /// <summary>What its name would cover, and its walls and roof, as their middle and half their size.</summary>
    internal (Vector2 Middle, Vector2 Half) namePlace
    {
        get
        {
            var (panels, half) = (panelLayer.Object, nameSize * readable / 2);
            return (new Vector2(panels.Position.X, panels.Position.Y + panels.Height / 2 * readable - half.Y), half);
        }
    }

    /// <summary>The same without the name.</summary>
    internal (Vector2 Middle, Vector2 Half) levelPlace => namePlace with { Half = new Vector2(Math.Min(nameSize.X, LevelWidth), nameSize.Y) * readable / 2 };

    internal (Vector2 Middle, Vector2 Half) picturePlace => (new Vector2(Object.Position.X, Object.Position.Y), Object.Size / 3);

    /// <summary>Tells what it stands for. A new building has no id yet.</summary>
    public virtual void setVaribles(bool isInit, string type, int price, string bid)
    {
        (buildingInit, buildType, buildPrice, buildingID, namedIn) = (isInit, type, price, bid, null);
        Object.Name = bid == "" ? type : bid;
    }

    public virtual void init()
    {
        if (initFinished) return;
        (building, ground) = (Get<Building>(), Get<OverlapBox>());
        var plot = new OpenGround(u, Object.Size);
        (ground.Size, ground.Offset) = (plot.Plot, plot.PlotOffset);
        activeSprite.Sprite = u.getBuildingSpriteByType(buildType);
        initFinished = true;
        OnFrame();
    }

    public override void OnFrame()
    {
        if (!initFinished) return;
        if (buildingInit) initingUpdate();
        else if (i.d.db.At("buildings", buildingID) is { } record) normalUpdate(record);
        answerPointer();
        if (!isMoving) return;
        u.temp.Position = buttonPos;
        u.temp.LocalScale = Vector3.One / u.buildingCamera.Zoom;
    }

    /// <summary>A new building looks for its place. It waits while another one is being moved.</summary>
    public virtual void initingUpdate()
    {
        hidePanels();
        if (!isMoving && !u.moveLock) beginMove();
        if (isMoving) shimmer();
    }

    public virtual void normalUpdate(XSONObject record)
    {
        buildingPointer = record;
        var (lv, upgrading) = (record.Int("lv"), record.Flag("upgrading"));
        if (namedIn is null || lv != buildLv || upgrading != isUpgrading)
        {
            var finished = isUpgrading && !upgrading;
            (buildLv, isUpgrading, namedIn) = (lv, upgrading, null);
            updateBuildingSprite();
            if (finished) celebrate();
        }
        if (upgrading) shimmer();
        else
        {
            endWork();
            activeSprite.Color = isColliding ? Colliding : Pressable.Available;
        }
        updatePanelInfo();
        keptdowntime = isKeptdown && !Stage.Pointer.Event.Dragging ? keptdowntime + Stage.Clock.TrueStep : 0;
        checkMove();
    }

    /// <summary>While it is worked on, a building looks as it will be.</summary>
    public virtual void updateBuildingSprite()
    {
        var lv = isUpgrading ? buildLv + 1 : buildLv;
        activeSprite.Sprite = u.getBuildingSprite(buildType, lv);
        growth.Sprite = u.getBuildingGrowth(buildType, lv);
        growth.Object.Active = growth.Sprite.Name != SpriteLibrary.None;
    }

    public virtual void updatePanelInfo()
    {
        if (isMoving)
        {
            hidePanels();
            return;
        }
        namePanel.Active = true;
        isCrowded = u.buildingUIRoot.Children.Count > NamedBuildings && !isSpokenOf;
        var brief = isCrowded && !hasRoomForName;
        if (namedIn != i.lng.lngName || isBrief != brief)
        {
            (namedIn, isBrief) = (i.lng.lngName, brief);
            buildName = u.getBuildingNameByType(buildType);
            buildingNameText.Value = buildName + " Lv. " + buildLv;
            buildingNameText.Instead = inLines([.. buildName.Split(' '), "Lv. " + buildLv]);
            namePanel.Size = nameSize = buildingNameText.Object.Size + NameFrame;
            if (brief)
            {
                buildingNameText.Instead = buildLv.ToString();
                namePanel.Size = buildingNameText.Object.Size + NameFrame;
            }
        }
        // Texts for all of a large city's clocks in each frame would be garbage.
        else if (!Stage.Clock.IsCalmFrame) return;
        upgradePanel.Active = isUpgrading;
        upgradePanel.Width = isCrowded ? ShortBar : Bar;
        if (isUpgrading)
        {
            u.showCountdown(countdownText, buildingPointer.Long("upgradeUntil") - i.d.serverTime);
            ctProcessImage.Fill = u.getBuildingUpgradeProcessByBID(buildingID);
        }
        var work = building.workText;
        workPanel.Active = work is not null;
        if (work is null) return;
        // What is done, and waits, has no time to show.
        var waits = isCrowded && building.workLeft <= 0;
        u.showCountdown(workCountdownText, building.workLeft, isCrowded && !waits ? null : work);
        tellWait(waits ? work : null);
        workPanel.Size = waits
            ? new(workCountdownText.PreferredWidth + BarEnds, BarHeight + LineHeight * workCountdownText.Instead.Count('\n'))
            : new(isCrowded ? ShortBar : LongBar, BarHeight);
        workProcessImage.Fill = building.workProcess;
    }

    /// <summary>In a large city there are neighbours on both sides: long words stand below each other.</summary>
    private void tellWait(string words)
    {
        if (waitsFor == words) return;
        waitsFor = words;
        workCountdownText.Instead = words is null ? null : inLines(words.Split(' '));
    }

    /// <summary>What the building has just brought flies up from it. While the player is elsewhere the city rests, and nothing has to be drawn.</summary>
    public void showIncome(string resource, int pieces)
    {
        if (Stage.Platform.Quality == 0 || (pieces == 1 && Stage.Pointer.IsLeft)) return;
        income.SpriteName = u.getResourceIcon(resource).Name;
        income.Throw(pieces);
    }

    /// <summary>Neighbours have names, too: a long one takes several lines.</summary>
    private static string inLines(params ReadOnlySpan<string> words)
    {
        var (text, length) = (words[0], words[0].Length);
        foreach (var word in words[1..])
        {
            var breaks = length + word.Length >= LongestLine;
            text += (breaks ? '\n' : ' ') + word;
            length = word.Length + (breaks ? 0 : length + 1);
        }
        return text;
    }

    private void hidePanels() => namePanel.Active = upgradePanel.Active = workPanel.Active = false;
}

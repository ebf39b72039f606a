using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A building as the player sees it: its picture, the signs with its name and its work, and how it is pressed, placed and moved.</summary>
public partial class CtlBuildingAnimation : GameBehaviour, IPointerDown, IPointerUp, IPointerDrag
{
    [Scene] public Image plot, growth;
    [Scene] public Particles income;
    [Scene("activeChild")] public Image activeSprite;
    [Scene("activeChild")] public Animator anim;

    /// <summary>Whether this is a new building whose place the player hasn't confirmed yet.</summary>
    public bool buildingInit;

    /// <summary>Whether <see cref="init"/> has been called. Until then, the object does nothing.</summary>
    public bool initFinished;

    public bool isUpgrading;

    public string buildType, buildName, buildingID;
    public int buildLv;

    /// <summary>The material that was paid for a new building.</summary>
    public int buildPrice;

    public XSONObject buildingPointer;

    private Building building;
    private OverlapBox ground;

    /// <summary>Sets which building the object shows. The id of a new building is empty.</summary>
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

    /// <summary>Updates a new building that is being placed. It waits while another building is being moved.</summary>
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

    /// <summary>Shows what the building looks like at its level. During an upgrade, it already looks as it will at the next level.</summary>
    public virtual void updateBuildingSprite()
    {
        var lv = isUpgrading ? buildLv + 1 : buildLv;
        activeSprite.Sprite = u.getBuildingSprite(buildType, lv);
        growth.Sprite = u.getBuildingGrowth(buildType, lv);
        growth.Object.Active = growth.Sprite.Name != SpriteLibrary.None;
    }

    /// <summary>
    /// Shows what the building has just earned: pieces of the resource fly up from it. A single piece isn't shown while the player seems to be
    /// away, which saves drawing.
    /// </summary>
    public void showIncome(string resource, int pieces)
    {
        if (Stage.Platform.Quality == 0 || (pieces == 1 && Stage.Pointer.IsLeft)) return;
        income.SpriteName = u.getResourceIcon(resource).Name;
        income.Throw(pieces);
    }
}

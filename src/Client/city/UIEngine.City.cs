using System.Collections;
using System.Numerics;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The city's scene: the land, and on it an object for each of the player's buildings.</summary>
public partial class UIEngine
{
    private const int BuildingsAFrame = 3;

    private static readonly Dictionary<string, Func<Building>> buildingTypes = new()
    {
        ["Palace"] = static () => new Palace(),
        ["EvolutionLab"] = static () => new EvolutionLab(),
        ["Bank"] = static () => new Bank(),
        ["Treasury"] = static () => new Treasury(),
        ["Factory"] = static () => new Factory(),
        ["Warehouse"] = static () => new Warehouse(),
        ["Barrack"] = static () => new Barrack(),
        ["Camp"] = static () => new Camp(),
        ["BlackSuite"] = static () => new BlackSuite(),
        ["Cemetery"] = static () => new Cemetery(),
        ["ForeignMinistry"] = static () => new ForeignMinistry(),
        ["Intelligence"] = static () => new Intelligence(),
    };

    /// <summary>The names that the player's records use for the types of buildings.</summary>
    public static IReadOnlyCollection<string> BuildingTypes => buildingTypes.Keys;

    [Scene] public SceneObject buildingUI, buildingPopupButtons, buildingInfoUI, buildingUpgradeUI, temp;
    [Scene] public Camera buildingCamera;
    [Scene("buildingUI")] public CityCamera cityCamera;
    [Scene("background")] public CtlBackLayer ctlBackLayer;
    [Scene("BuildingUICanvas")] public SceneObject buildingUIRoot;

    /// <summary>Tells a player who places his first building that he may move it.</summary>
    [Scene] public SceneObject placingHint;

    /// <summary>Whether all buildings have been put into the city.</summary>
    public bool sceneLoaded;

    /// <summary>Whether a building is being placed or moved. Until that ends, no other building can be moved or bought.</summary>
    public bool moveLock;

    /// <summary>Where the ground was pressed last: the place for the next new building.</summary>
    public Vector3 clickPosition;

    public SceneObject palaceObj => standing<Palace>();
    public SceneObject evolutionLabObj => standing<EvolutionLab>();
    public SceneObject barrackObj => standing<Barrack>();
    public SceneObject blackSuiteObj => standing<BlackSuite>();
    public SceneObject foreignMinistryObj => standing<ForeignMinistry>();

    /// <summary>Puts the player's buildings into the city, a few each frame.</summary>
    public virtual IEnumerator initScene()
    {
        sceneLoaded = ctlBackLayer.allowTouch = moveLock = temp.Active = false;
        // After the player's data has been loaded again, popups of the old buildings may still be open. They are closed before the buildings are removed.
        unsetPopupButtons(false);
        unsetPopupUI();
        buildingUIRoot.DestroyChildren();
        buildingUI.Active = true;
        var count = i.d.db["buildings"].Int("buildingCount");
        for (var id = 1; id <= count; id++)
        {
            initBuilding(id);
            if (id % BuildingsAFrame == 0) yield return null;
        }
        cityCamera.ShowAll(buildingUIRoot);
        ctlBackLayer.allowTouch = sceneLoaded = true;
    }

    /// <summary>
    /// Puts a building from the player's records into the city. Returns false if it has no record, for instance after its demolition, or if the
    /// record names an unknown type.
    /// </summary>
    public virtual bool initBuilding(int bid)
    {
        var id = bid.ToString();
        if (i.d.db["buildings"][id] is not { } record)
        {
            xDebug.Log("UIEngine initing unknown building id");
            return false;
        }
        var type = record.Text("type");
        if (!buildingTypes.ContainsKey(type))
        {
            xDebug.LogError("UIEngine initing unknown building type");
            return false;
        }
        var place = new Vector3(record.Long("x"), record.Long("y"), record.Long("z"));
        if (!ctlBackLayer.holds(place))
        {
            place = place with { X = 0, Y = 0 };
            record.Set(("x", 0), ("y", 0));
            i.sync.setBuilding();
        }
        var shown = addBuilding(type, place);
        var building = shown.Get<Building>();
        (building.buildingID, building.b) = (id, true);
        shown.setVaribles(false, type, 0, id);
        shown.init();
        return true;
    }

    /// <summary>
    /// Adds an object for a building. The object does nothing until <see cref="CtlBuildingAnimation.setVaribles"/> and
    /// <see cref="CtlBuildingAnimation.init"/> have been called.
    /// </summary>
    public CtlBuildingAnimation addBuilding(string type, Vector3 place)
    {
        var item = Stage.Templates.Instantiate("cityBuilding", buildingUIRoot);
        var sprite = getBuildingSpriteByType(type);
        item.Size = new Vector2(sprite.Width, sprite.Height);
        item.Position = place;
        item.Add(buildingTypes[type]());
        return item.Get<CtlBuildingAnimation>();
    }

    public bool isInView(Vector3 place)
    {
        var point = buildingCamera.WorldToScreen(place);
        return point.X >= 0 && point.Y >= 0 && point.X < buildingCamera.PixelWidth && point.Y < buildingCamera.PixelHeight;
    }

    public Vector3 middleOfView => buildingCamera.Object.Position with { Z = 0 };

    /// <summary>Cancels the purchase or the move of a building if the player hasn't confirmed it yet. The price of a new building is returned.</summary>
    public virtual void cancelPlacing()
    {
        if (temp.Active) temp.GetInChildren<BtnNo>().OnPointerDown(Stage.Pointer.Event);
    }

    private SceneObject standing<T>() where T : Building => buildingUIRoot?.Children.FirstOrDefault(static item => item.Get<T>() is { b: true });
}

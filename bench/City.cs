using System.Numerics;
using System.Runtime.CompilerServices;
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>A full city as the game shows it: ground, 40 buildings with name, level and countdown, and the main controls.</summary>
sealed class City
{
    private static readonly string[] Types =
        ["palace3", "bank2", "barrack4", "factory3", "warehouse5", "treasury2", "camp3", "cemetery2", "evolutionLab2", "blackSuite3", "foreignMinistry2", "intelligence4"];

    private static readonly string[] Buttons = ["Mail", "Brotherhood", "Missions", "World", "Shop", "Rank"];

    private readonly List<(Text Countdown, Image Bar, Image Building)> sites = [];

    /// <summary>Brings the game's packaged sprites and styles with it.</summary>
    static City() => RuntimeHelpers.RunModuleConstructor(typeof(Client.GameBehaviour).Module.ModuleHandle);

    public City(int pixelWidth, int pixelHeight)
    {
        Stage.View.Resize(pixelWidth, pixelHeight);
        var camera = new SceneObject(Stage, "buildingCamera").Add<Camera>();
        var ground = AddLayer("BackUICanvas", 0, camera);
        Put(ground, "background", -840, -480, 1680, 960).Add(new Image { SpriteName = "bg" });
        var buildings = AddLayer("BuildingUICanvas", 1, camera);
        buildings.Add<DepthOrder>();
        for (var i = 0; i < 40; i++) AddBuilding(buildings, i);
        AddControls(AddLayer("UICanvas", 2, null));
        Stage.Advance(0.05);
    }

    public Stage Stage { get; } = new();

    /// <summary>Work goes on at so many buildings: their bars grow and they shimmer with every frame, as the game has it.</summary>
    public void Work(int buildings, int frame)
    {
        for (var i = 0; i < buildings; i++)
        {
            var (countdown, bar, building) = sites[i];
            bar.Fill = frame % 1000 / 1000f;
            building.Color = new SKColorF(0.7f + 0.3f * MathF.Sin(frame * 0.05f + i), 0.9f, 0.8f, 1);
            if (frame % 30 == 0) countdown.Value = TimeSpan.FromSeconds(100_000 - frame / 30).ToString();
        }
    }

    private SceneObject AddLayer(string name, int order, Camera? camera)
    {
        var item = new SceneObject(Stage, name);
        item.Add(new Layer { Order = order, Camera = camera });
        return item;
    }

    /// <summary>By its left lower corner in the world, y up.</summary>
    private SceneObject Put(SceneObject parent, string name, float x, float y, float width, float height)
    {
        var item = new SceneObject(Stage, name, parent) { Size = new Vector2(width, height) };
        item.LocalPosition = new Vector3(x + width / 2, y + height / 2, 0);
        return item;
    }

    private void AddBuilding(SceneObject parent, int number)
    {
        var item = Put(parent, number.ToString(), number % 8 * 115 - 470, number / 8 * 110 - 280, 128, 128);
        item.Add<OverlapBox>();
        item.Add<Animator>();
        var picture = item.Add(new Image { SpriteName = Types[number % Types.Length], PreserveAspect = true });
        var name = Put(item, "namePanel", -60, -74, 120, 18);
        name.Add(new Image { SpriteName = "pill" });
        name.Add(new Text { Value = $"Barrack Lv. {number}", Style = "lightSmall", Align = Align.Center });
        var panel = Put(item, "upgradePanel", -60, -94, 120, 18);
        panel.Add(new Image { SpriteName = "bar" });
        var bar = panel.Add(new Image { SpriteName = "barFill", Fill = 0.4f });
        var countdown = panel.Add(new Text { Value = "1:29:59", Style = "lightSmall", Align = Align.Center });
        sites.Add((countdown, bar, picture));
    }

    private void AddControls(SceneObject sheet)
    {
        SceneObject Box(string name, float x, float y, float width, float height, Anchor anchor)
        {
            var item = new SceneObject(Stage, name, sheet);
            item.PlaceBox(x, y, width, height, anchor);
            return item;
        }

        Box("topbar", 0, 0, 960, 50, new Anchor(new(0, 1), new(1, 1))).Add(new Image { SpriteName = "topbar" });
        string[] icons = ["icon_money", "IconMaterial", "Hourglass", "iconCiv", "iconGem"];
        for (var i = 0; i < icons.Length; i++)
        {
            Box("back", 180 + i * 140, 8, 120, 30, Anchor.Top).Add(new Image { SpriteName = "pill" });
            Box("icon", 176 + i * 140, 5, 34, 34, Anchor.Top).Add(new Image { SpriteName = icons[i] });
            Box("amount", 214 + i * 140, 8, 78, 30, Anchor.Top).Add(new Text { Value = $"{i * 7919 + 48_250:#,#}", Style = "light", Align = Align.Right });
        }
        for (var i = 0; i < Buttons.Length; i++)
        {
            var button = Box("button", 300 + i * 106, 584, 100, 44, Anchor.Bottom);
            button.Add(new Button { Style = i == 0 ? "primary" : "steel" });
            button.Add(new Text { Value = Buttons[i], Style = i == 0 ? "primary" : "steel", Align = Align.Center });
        }
    }
}

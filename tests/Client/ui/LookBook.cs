using System.Reflection;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// Opens a game's screens in the states that <see cref="Look"/>s describe. After each look, the player's records, the game's values and the
/// screen are restored, so that the next look begins with the same game. The language stays as the caller has set it.
/// </summary>
public sealed class LookBook
{
    private readonly DataEngine game;
    private readonly Stage stage;
    private readonly List<(string Name, XSONObject Record)> records;
    private readonly List<(object Owner, FieldInfo Field, object Value)> values;
    private readonly Dictionary<SceneObject, List<(SceneObject Item, bool Active)>> parts;

    public LookBook(TestClient client)
    {
        // Keeps the game from asking the server, which has a different city for this player and would remove him from his brotherhood.
        client.Game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        client.LoadWorld();
        client.Until(() => client.Game.itemCacheBuilt, 10);
        // Waits until the greeting and the celebration of the city's level are over, so that they don't cover any screen.
        client.Advance(5);
        (game, stage) = (client.Game, client.Stage);
        // With less memory for pictures, the city would be painted again for each look that shows a photograph of it.
        stage.Sprites.MemoryLimit = 256 << 20;
        client.Game.initRTSDataReceieved = true;
        client.Game.updateUnitPrice();
        client.Game.updateUnitTrainTime();
        // Switches off the game's own behaviors, so that no reply, rule or message changes a look.
        foreach (var behaviour in client.UI.Object.Behaviours) behaviour.Enabled = false;
        foreach (var screen in stage.Screens.All.Values) screen.Active = false;
        records = [.. DatabasePart.All.Where(part => part.PlayerData && part.Name is not ("gameSettings" or "citiesCache")).Select(part => (part.Name, game.d.db[part.Name]))];
        values = [.. stage.Screens.All.Values.Append(client.UI.Object).SelectMany(item => item.Behaviours).SelectMany(ValuesOf),
            .. stage.Screens.All.Values.SelectMany(Below).SelectMany(item => item.Behaviours).OfType<CtlMutexContainer>().SelectMany(ValuesOf),
            .. ValuesOf(game.r).Where(kept => kept.Item2.FieldType == typeof(string))];
        parts = stage.Screens.All.Values.ToDictionary(screen => screen, screen => Below(screen).Select(item => (item, item.Active)).ToList());
    }

    /// <summary>Opens a screen in the given look and hands it to the caller.</summary>
    public void Show(Look look, Action<SceneObject> see)
    {
        if (!stage.Screens.All.TryGetValue(look.Screen, out var screen)) throw new ArgumentException($"{look}: there is no such screen");
        var open = Way(screen).ToList();
        var texts = game.lng;
        foreach (var (name, record) in records) game.d.db.SetField(name, Copy(record));
        // Moves the clock on by one second. Otherwise, the last press in one look and the first press in the next could count as a double click.
        game.d.serverTime += 1000;
        try
        {
            Open(look, screen, open);
            see(screen);
        }
        finally
        {
            game.u.mainUI.Active = false;
            ShowMap(false);
            game.u.toastMsgFast.obj.DestroyChildren();
            open.ForEach(item => item.Active = false);
            foreach (var (item, active) in open.SelectMany(item => parts[item])) item.Active = active;
            foreach (var field in Below(screen).Select(item => item.Get<InputField>())) field?.SetSilently("");
            foreach (var (owner, field, value) in values) field.SetValue(owner, value);
            game.lng = texts;
            foreach (var (name, record) in records) game.d.db.SetField(name, record);
        }
    }

    private void Open(Look look, SceneObject screen, List<SceneObject> way)
    {
        var ui = game.u;
        game.startInitUI.Active = screen == ui.startUI;
        look.Dress?.Invoke(game);
        game.bm.update();
        // A look is shown for only a few frames, so texts that are usually updated once a second have to be written for each look.
        ui.ctlNormal.initVar();
        var isOnMap = screen.IsBelow(ui.RTSUI);
        ui.mainUI.Active = !isOnMap && !screen.IsBelow(ui.startUI);
        if (isOnMap) ShowMap(true);
        for (var at = way.Count - 1; at >= 0; at--) way[at].Active = true;
        ui.activePopupUI = way[^1].Parent.Name == "popups" ? way[^1] : null;
        ui.rtsMap.activePopupUI = way[^1].Parent.Name == "mapPopups" ? way[^1] : null;
        ui.showUIButtons();
        Pass(3);
        look.Then?.Invoke(game);
    }

    /// <summary>Switches between the battle map and the city.</summary>
    private void ShowMap(bool shown)
    {
        var ui = game.u;
        if (shown) ui.rtsMap.OnEnabled();
        foreach (var layer in new[] { ui.RTSBG, ui.RTSMiddle, ui.RTSOverlay, ui.RTSUI }) layer.Active = shown;
        foreach (var layer in new[] { ui.BackUICanvas, ui.BuildingUICanvas, ui.cityScreens }) layer.Active = !shown;
    }

    public void Pass(int frames)
    {
        for (; frames > 0; frames--) stage.Advance(Clock.FrameLength);
    }

    /// <summary>The screen, and the screens that contain it.</summary>
    private IEnumerable<SceneObject> Way(SceneObject screen)
    {
        for (var at = screen; at is not null; at = at.Parent)
            if (parts.ContainsKey(at)) yield return at;
    }

    private static IEnumerable<SceneObject> Below(SceneObject item) => item.Children.SelectMany(child => Below(child).Prepend(child));

    private static IEnumerable<(object, FieldInfo, object)> ValuesOf(object owner) =>
        owner.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public).Where(field => !field.IsInitOnly && field.DeclaringType.Assembly == typeof(DataEngine).Assembly)
            .Select(field => (owner, field, field.GetValue(owner)));

    private static XSONObject Copy(XSONObject record)
    {
        var copy = record.deepClone();
        copy.path = null;
        return copy;
    }
}

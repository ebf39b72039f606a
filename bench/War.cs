using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>The battle map in the middle of a war: most places are held, and dozens of armies are always marching between neighboring places.</summary>
sealed class War
{
    private const int Marches = 60, Strikes = 3;

    private readonly TestClient client;
    private readonly XSONObject arena;
    private readonly List<string> cities;
    private readonly Random random = new(3);
    private readonly Dictionary<string, (string Target, long End)> marches = [];
    private int last;

    public War(int pixelWidth, int pixelHeight, string language = "en")
    {
        client = TestClient.InCity(language, pixelWidth, pixelHeight);
        client.Game.heartbeatInterval = float.MaxValue;
        client.LoadCity();
        client.LoadWorld();
        client.Advance(6);
        // The link and the saving are turned off, so that only the map itself is measured.
        Game.Enabled = false;
        Stage.Random = new Random(5);
        arena = Game.OpenArena();
        cities = [.. arena["cities"].keys.Where(id => !id.Contains("rally"))];
        Game.u.rtsMap.OnEnabled();
        foreach (var layer in new[] { Game.u.BackUICanvas, Game.u.BuildingUICanvas, Game.u.cityScreens }) layer.Active = false;
        foreach (var layer in new[] { Game.u.RTSBG, Game.u.RTSMiddle, Game.u.RTSOverlay, Game.u.RTSUI }) layer.Active = true;
        while (marches.Count < Marches) March();
        Pass(0.5);
    }

    public Stage Stage => client.Stage;

    public DataEngine Game => client.Game;

    public SceneObject Place(string id) => Game.u.rtsMap.getLocation(id);

    /// <summary>
    /// Plays a moment of the war. When an army has arrived, another one sets out. When a strike is over, another one begins.
    /// </summary>
    public void Step(double seconds = 1 / 60.0)
    {
        var now = Game.u.rtsMap.now;
        foreach (var (id, (target, end)) in marches)
        {
            if (end > now) continue;
            marches.Remove(id);
            arena["cities"][target]["marchData"].RemoveField(id);
            March();
            break;
        }
        if (Game.u.rtsOverlayUI.Children.Count(item => item.Name == "strike") < Strikes) Strike(cities[random.Next(cities.Count)]);
        Stage.Advance(seconds);
    }

    public void Strike(string target)
    {
        arena["cities"][target].SetField("strike", Row.Of(("at", Game.u.rtsMap.now), ("username", "Silent Fox")).ToXSONObject());
        Game.u.rtsMap.refreshUI(target);
    }

    /// <summary>Gives a city to another player.</summary>
    public void Take(string city, string uuid, string name, string nation)
    {
        arena["cities"][city].SetField("ownerInfo", Row.Of(("uuid", uuid), ("username", name), ("nation", nation), ("ubid", ""), ("occupiedSince", Game.u.rtsMap.now)).ToXSONObject());
        Game.u.rtsMap.refreshUI(city);
    }

    public void Pass(double seconds)
    {
        for (var left = seconds; left > 0; left -= Clock.FrameLength) Stage.Advance(Clock.FrameLength);
    }

    private void March()
    {
        var (source, now) = (cities[random.Next(cities.Count)], Game.u.rtsMap.now);
        // The army marches to one of the four nearest cities.
        var target = cities.Where(id => id != source).OrderBy(id => (Place(id).Position - Place(source).Position).LengthSquared()).ElementAt(random.Next(4));
        var (id, begun, lasts) = ($"w{++last}", last <= Marches ? random.Next(20_000) : 0, random.Next(25_000, 90_000));
        var march = arena["player"]["cities"].list.First(city => city["marchData"].Count > 0)["marchData"][0].deepClone();
        march.path = null;
        march.Set(("umid", id), ("sourceCity", source), ("targetCity", target), ("startTime", now - begun), ("channelMarchEnd", now - begun + lasts));
        arena["cities"][target]["marchData"].AddField(id, march);
        marches[id] = (target, now - begun + lasts);
        Game.u.rtsMap.refreshUI(target);
    }

    /// <summary>
    /// Plays the given number of minutes of the war frame by frame, and prints how long the processor works on a frame. Without further
    /// arguments, "war" is the same as "war 10 1920x1080".
    /// </summary>
    public static int Run(string[] args)
    {
        var minutes = args.FirstOrDefault(arg => int.TryParse(arg, out _)) is { } given ? int.Parse(given) : 10;
        var sides = args.FirstOrDefault(arg => arg.Contains('x'), "1920x1080").Split('x').Select(int.Parse).ToArray();
        var war = new War(sides[0], sides[1]);
        // The map's pictures are painted by other threads, as when the game runs in a window.
        war.Stage.Sprites.Improved = () => war.Stage.Post(war.Stage.Sprites.ShowImproved);
        using var surface = SKSurface.Create(new SKImageInfo(sides[0], sides[1]));
        Measure("10 seconds without zooming", 600, () => { });
        if (args.Contains("parts"))
        {
            // Prints how much time each type of graphic adds to the drawing of a frame.
            Console.WriteLine($"all {Least():0.00} ms");
            var kinds = All(war.Stage.Top).SelectMany(item => item.Behaviours).OfType<Graphic>().Where(graphic => graphic.Enabled && graphic.Object.ActiveInScene).GroupBy(graphic => graphic.GetType().Name).ToList();
            foreach (var kind in kinds)
            {
                var (with, without) = (double.MaxValue, double.MaxValue);
                for (var round = 0; round < 8; round++)
                {
                    with = Math.Min(with, Least(20));
                    foreach (var graphic in kind) graphic.Enabled = false;
                    without = Math.Min(without, Least(20));
                    foreach (var graphic in kind) graphic.Enabled = true;
                }
                Console.WriteLine($"{kind.Count()} {kind.Key} {with - without:0.00} ms");
            }
            return 0;
        }
        var frame = 0;
        return Measure($"{minutes} minutes", minutes * 3600, () =>
        {
            // The player zooms in or out now and then.
            if (++frame % 600 == 0) war.Stage.Pointer.Scroll(new(war.Stage.View.Width / 2, war.Stage.View.Height / 2), new(0, frame / 600 % 4 < 2 ? -1 : 1));
        }) ? 0 : 1;

        double Least(int times = 200)
        {
            var least = double.MaxValue;
            for (var at = 0; at < times; at++)
            {
                var start = ThreadTime.Now;
                war.Stage.Draw(surface.Canvas);
                least = Math.Min(least, ThreadTime.Now - start);
            }
            return least;
        }

        bool Measure(string name, int frames, Action before)
        {
            var times = new double[frames];
            for (var at = -60; at < frames; at++)
            {
                before();
                var start = ThreadTime.Now;
                war.Step();
                war.Stage.Draw(surface.Canvas);
                var taken = ThreadTime.Now - start;
                if (at >= 0) times[at] = taken;
                // As in the window's loop, garbage is collected in the time that is left before the next frame.
                Collector.BeforeWait((int)(16 - taken));
            }
            var average = times.Average();
            var late = string.Join(", ", Enumerable.Range(0, frames).Where(at => times[at] > 16).Select(at => $"{times[at]:0} ms in frame {at}"));
            Array.Sort(times);
            Console.WriteLine($"{name} at {sides[0]}x{sides[1]}: {average:0.00} ms a frame, half of them below {times[frames / 2]:0.00}, 99% below {times[frames * 99 / 100]:0.00}, the longest {times[^1]:0.0} ms; above 16 ms: {(late == "" ? "none" : late)}");
            return average < 6 && times[^1] <= 16;
        }
    }

    private static IEnumerable<SceneObject> All(SceneObject item) => item.Children.SelectMany(All).Prepend(item);

    /// <summary>Writes pictures of the war, and a film strip of a city that falls, into the folder "screenshots".</summary>
    public static int Write(string[] args)
    {
        var sides = args.FirstOrDefault(arg => arg.Contains('x'), "1920x1080").Split('x').Select(int.Parse).ToArray();
        var war = new War(sides[0], sides[1]);
        var zoom = war.Stage.Top.Child("Root").Search("battleGround").Get<CtlRTSZoom>();
        foreach (var (name, x, y, size) in new[] { ("world", 0f, 200f, 1024f), ("europe", 250, 480, 430), ("asia", 1150, 330, 600) })
        {
            zoom.lookAt(new(x, y), size);
            for (var frame = 0; frame < 170; frame++) war.Step(Clock.FrameLength);
            Console.WriteLine(war.client.Screenshot($"war-{name}-{sides[0]}x{sides[1]}"));
        }
        // The next picture shows whether the details of a chosen place are drawn above the armies that pass by.
        zoom.lookAt(new(250, 480), 430);
        war.Game.u.rtsMap.activeLocationID = "istanbul";
        war.Pass(0.5);
        Console.WriteLine(war.client.Screenshot($"war-chosen-{sides[0]}x{sides[1]}"));
        war.Game.u.rtsMap.activeLocationID = null;
        // The film strip shows only the city that falls, so the marches are removed.
        war.Game.u.rtsMap.Object.Child("marches").DestroyChildren();
        zoom.lookAt(new(war.Place("rome").Position.X, war.Place("rome").Position.Y), 375);
        war.Pass(0.5);
        war.Take("rome", "e7", "Silent Fox", "GR");
        var strip = new List<SKImage>();
        for (var frame = 0; frame < 8; frame++)
        {
            war.Pass(frame == 0 ? 0.1 : 0.75);
            using var whole = war.client.Picture();
            strip.Add(whole.Subset(SKRectI.Create(whole.Width / 2 - whole.Height / 4, whole.Height / 4, whole.Height / 2, whole.Height / 2)));
        }
        using var film = SKSurface.Create(new SKImageInfo(strip[0].Width * 4 + 30, strip[0].Height * 2 + 10));
        for (var at = 0; at < strip.Count; at++) film.Canvas.DrawImage(strip[at], at % 4 * (strip[at].Width + 10), at / 4 * (strip[at].Height + 10), SKSamplingOptions.Default);
        using var picture = film.Snapshot();
        Console.WriteLine(TestClient.Save(picture, "war-city-falls"));
        return 0;
    }
}

using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>The game in a full city of 40 buildings.</summary>
sealed class City
{
    private static readonly string[] Types =
        ["Bank", "Barrack", "Factory", "Warehouse", "Treasury", "Camp", "Cemetery", "EvolutionLab", "BlackSuite", "ForeignMinistry", "Intelligence"];

    private readonly TestClient client;
    private readonly DataEngine game;
    private readonly XSONObject buildings;

    public City(int pixelWidth, int pixelHeight, string language = "en")
    {
        client = TestClient.InCity(language, pixelWidth, pixelHeight);
        (game, Stage, buildings) = (client.Game, client.Stage, client.Game.d.db["buildings"]);
        var id = 2;
        for (var place = 0; id <= 40; place++)
        {
            var (x, y) = (place % 9 * 112 - 448, place / 9 * 108 - 250);
            // The palace is in the middle, so no other building goes there.
            if (Math.Abs(x) < 140 && Math.Abs(y) < 90) continue;
            buildings.SetField(id.ToString(), new XSONObject(
                $$"""{"lv":{{id % 9 + 1}},"type":"{{Types[id % Types.Length]}}","upgrading":false,"upgradeUntil":0,"x":{{x}},"y":{{y}},"z":0}"""));
            id++;
        }
        buildings.SetField("buildingCount", 40);
        client.UI.Run(client.UI.initScene());
        client.Until(() => client.UI.sceneLoaded, 5);
        // Waits until the greeting has disappeared.
        client.Advance(6);
        // The game no longer saves or talks to the server, so only the city itself is measured.
        game.Enabled = false;
    }

    public Stage Stage { get; }

    /// <summary>Call this before each frame. It lets time pass, and keeps the given number of buildings under construction.</summary>
    public void Work(int count)
    {
        game.d.serverTime += 33;
        for (var id = 2; id < 2 + count; id++)
        {
            var building = buildings[id.ToString()];
            building.SetField("upgrading", count > 0);
            building.SetField("upgradeUntil", game.d.serverTime + 1_000_000);
        }
    }

    /// <summary>Writes pictures of the city into the folder "screenshots", in sizes such as 1920x1080 and languages such as de.</summary>
    public static int Write(string[] args)
    {
        foreach (var (language, system) in Languages.In(args))
            foreach (var size in args.Where(a => char.IsDigit(a[0])).DefaultIfEmpty("960x640"))
            {
                var sides = size.Split('x');
                var city = new City(int.Parse(sides[0]), int.Parse(sides[1]), system);
                for (var frame = 0; frame < 30; frame++)
                {
                    city.Work(4);
                    city.Stage.Advance(Clock.FrameLength);
                }
                Console.WriteLine(city.client.Screenshot($"city-{size}-{language}"));
                city.client.Dispose();
            }
        return 0;
    }
}

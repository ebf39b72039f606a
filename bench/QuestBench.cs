using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>What the quests cost the main thread. Promise: below 1 ms for a look at all of them.</summary>
[MemoryDiagnoser]
public class QuestBench
{
    private readonly DataEngine game;

    public QuestBench()
    {
        var client = TestClient.InCity();
        client.LoadCity();
        game = client.Game;
        game.Enabled = false;
        game.tk.checkTasks();
    }

    [Benchmark]
    public void Look_at_all_quests() => game.tk.checkTasks();

    [Benchmark]
    public List<string> List_the_quests() => game.getAvaiableQuests();
}

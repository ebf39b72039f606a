using BenchmarkDotNet.Attributes;
using Quorvel.Client;
using Quorvel.Tests;

namespace Quorvel.Bench;

/// <summary>How long the quests keep the main thread busy. Target: a check of all quests takes less than 1 ms.</summary>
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

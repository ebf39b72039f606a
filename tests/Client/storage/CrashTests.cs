using System.Diagnostics;
using Quorvel.Client;
using Xunit.Abstractions;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class CrashTests(ITestOutputHelper output)
{
    [Fact]
    public void Killing_the_process_while_it_saves_leaves_all_parts_of_one_moment()
    {
        using var temporary = new TemporaryFolder();
        var folder = Path.Combine(temporary.Path, "data");
        var random = new Random(1);
        var (hits, duration) = (0, TimeSpan.Zero);
        for (var round = 0; round < 8 || (hits == 0 && round < 50); round++)
        {
            long saved;
            using (var process = new SavingProcess(folder))
            {
                saved = process.NextSave();
                var clock = Stopwatch.StartNew();
                if (round == 0)
                {
                    saved = process.NextSave();
                    duration = clock.Elapsed;
                    clock.Restart();
                }
                for (var moment = duration * random.NextDouble(); clock.Elapsed < moment;) Thread.SpinWait(100);
            }

            if (Directory.GetFiles(Path.Combine(folder, "save")).Length > 1) hits++;
            using var account = new StoredAccount(folder);
            var stored = account.Database;
            Assert.True(stored.initDBFromSecFiles());
            var generations = new HashSet<long>();
            foreach (var part in DatabasePart.All)
            {
                var tree = stored.db[part.Name].ToBSONObject();
                var generation = tree["generation"].n;
                Assert.True(generation >= saved);
                Assert.Equal(SavingProcess.Part(part.Name, generation), tree.ToString());
                generations.Add(generation);
            }
            output.WriteLine($"killed after save {saved}: all parts of save {Assert.Single(generations)}");
        }
        Assert.True(hits > 0, "No round hit a running save: the test shows nothing");
    }
}

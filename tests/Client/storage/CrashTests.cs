/*
 * Kills a real process in the middle of a save and checks that the parts loaded afterwards all
 * stem from one save. Each round waits for a finished save, watches the folder until the next one
 * has come far enough, ends the process by leaving the using block, and compares the generation of
 * each part. There are at least 8 rounds, and up to 50 until both outcomes, a lost and a kept
 * save, have occurred.
 */
using System.Diagnostics;
using Quorvel.Client;
using Xunit.Abstractions;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class CrashTests(ITestOutputHelper output)
{
    [Fact]
    public void All_parts_of_the_database_are_from_the_same_save_even_if_the_process_was_killed_while_saving()
    {
        using var temporary = new TemporaryFolder();
        var folder = Path.Combine(temporary.Path, "data");
        var save = Path.Combine(folder, "save");
        var (lost, kept) = (0, 0);
        for (var round = 0; round < 8 || ((lost == 0 || kept == 0) && round < 50); round++)
        {
            long saved;
            using (var process = new SavingProcess(folder))
            {
                saved = process.NextSave();
                // A save first writes its files next to the list of checksums, then replaces the list, and then moves the files to their
                // places. Even rounds kill the process while it writes the files, and odd rounds right after it has replaced the list.
                var (list, files) = (ListTime(save), 1 + round % DatabasePart.All.Count);
                var clock = Stopwatch.StartNew();
                // Polls without a pause, since the moment is short. In round 0, files is 1, so the
                // wait ends with the second file, the list and one part; in round 2 it ends with
                // the fourth.
                while ((round % 2 == 0 ? Directory.GetFiles(save).Length <= files : ListTime(save) == list) && clock.Elapsed < Device.Patience) { }
            }
            // Only the list stays behind after a complete save. This must be read before the
            // database is loaded, because loading clears the folder.
            var interrupted = Directory.GetFiles(save).Length > 1;

            using var account = new StoredAccount(folder);
            var stored = account.Database;
            Assert.True(stored.initDBFromSecFiles());
            var generations = new HashSet<long>();
            foreach (var part in DatabasePart.All)
            {
                var tree = stored.db[part.Name].ToBSONObject();
                var generation = tree["generation"].n;
                // A later generation is fine, as the killed save may already have counted.
                Assert.True(generation >= saved);
                Assert.Equal(SavingProcess.Part(part.Name, generation), tree.ToString());
                generations.Add(generation);
            }
            var found = Assert.Single(generations);
            output.WriteLine($"killed {(interrupted ? "during" : "between")} saves, after save {saved}: all parts are from save {found}");
            if (interrupted && found == saved) lost++;
            if (interrupted && found > saved) kept++;
        }
        Assert.True(lost > 0 && kept > 0, $"The test proves nothing: it killed {lost} saves before and {kept} saves after they had replaced the list of checksums");
    }

    private static DateTime ListTime(string save) => File.GetLastWriteTimeUtc(Path.Combine(save, "checksums"));
}

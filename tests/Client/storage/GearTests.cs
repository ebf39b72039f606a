/*
 * Checks the background jobs: Gear runs a single job and sets gearUp when it has ended, and
 * Nucleus moves queued jobs to its running queue whenever update is called. The queues are static,
 * so they are set up anew before and after each test.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public sealed class GearTests : IDisposable
{
    public GearTests() => Nucleus.init();

    public void Dispose()
    {
        Nucleus.init();
    }

    [Fact]
    public void Queued_jobs_start_in_order_one_per_step_and_at_most_eighteen_run_together()
    {
        var gates = Enumerable.Range(0, 20).Select(_ => new ManualResetEventSlim()).ToArray();
        // Job n waits at gate n, so the test decides when each job ends.
        var jobs = Enumerable.Range(0, 20).Select(n => new Gear("method", at => gates[(int)at].Wait(), n)).ToArray();
        foreach (var job in jobs) Nucleus.addGear(job);

        for (var step = 1; step <= 25; step++)
        {
            Nucleus.update();
            // After step 5, jobs 0 to 4 are running; from step 18 on, it stays at jobs 0 to 17.
            Assert.Equal(jobs.Take(Math.Min(step, 18)), Nucleus.runningQueue);
        }

        gates[3].Set();
        end(jobs[3]);
        // A finished job keeps its place until the next update, which removes it and starts job
        // 18.
        Assert.Equal(18, Nucleus.runningQueue.Count);
        Nucleus.update();
        Assert.Equal(jobs[..19].Where(job => job != jobs[3]), Nucleus.runningQueue);

        foreach (var gate in gates) gate.Set();
        foreach (var job in jobs[..19]) end(job);
        Assert.False(Nucleus.isRunningQueueEmpty());
        Nucleus.update();
        Assert.Equal([jobs[19]], Nucleus.runningQueue);
        end(jobs[19]);
        Nucleus.update();
        Assert.True(Nucleus.isRunningQueueEmpty());
    }

    [Fact]
    public void A_tree_that_is_converted_to_XSON_and_back_stays_the_same()
    {
        var toXSON = new Gear("toXSON", new BSONObject("{\"a\":[1,\"x\"],\"t\":1798600000000}"));
        Assert.False(toXSON.gearUp);
        finish(toXSON);
        var toBSON = new Gear("toBSON", toXSON.xson);
        finish(toBSON);

        Assert.Equal(1798600000000, toXSON.xson["t"].GetNumber());
        Assert.Equal("{\"a\":[1,\"x\"],\"t\":1798600000000}", toBSON.bson.ToString());
    }

    [Fact]
    public void An_exception_ends_the_job_and_is_logged()
    {
        using var log = new LogLines();
        xDebug.allowLog = true;
        // The cast picks the constructor for trees, and the null makes the conversion fail inside
        // the job.
        var job = new Gear("toXSON", (BSONObject)null);

        finish(job);

        Assert.Null(job.xson);
        Assert.Contains(log.Errors, line => line.StartsWith("ExceptionHandler System.NullReferenceException"));
    }

    private static void finish(Gear job)
    {
        job.run();
        end(job);
    }

    /// <summary>
    /// gearUp must also be set after an exception, or whoever waits for the job would never go on.
    /// </summary>
    private static void end(Gear job) => Assert.True(SpinWait.SpinUntil(() => job.gearUp, Device.Patience));
}

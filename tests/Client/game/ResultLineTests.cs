using System.Collections.Concurrent;
using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>
/// A <see cref="ResultLine{T}"/> takes results from a queue and hands them to their operations, one at a time. An operation that still has work to do
/// after it has returned holds its result until the work is done.
/// </summary>
public sealed class ResultLineTests
{
    private const float Second = 1;

    private readonly ResultLine<string> line = new("results");
    private readonly ConcurrentQueue<string> queue = new(["one", "two", "three"]);
    private readonly List<string> taken = [];

    private void Step(Action<string> work, float seconds = Second)
    {
        if (line.Step(queue, seconds) is not { } result) return;
        taken.Add(result);
        work(result);
    }

    [Fact]
    public void Every_other_step_hands_over_the_next_result()
    {
        var counts = new List<int>();
        for (var step = 0; step < 5; step++)
        {
            Step(line.Finish);
            counts.Add(taken.Count);
        }

        Assert.Equal(["one", "two", "three"], taken);
        Assert.Equal([1, 1, 2, 2, 3], counts);
        Assert.True(line.Running && line.Finished);
        Step(line.Finish);
        Assert.False(line.Running || line.Finished);
    }

    [Fact]
    public void A_result_is_finished_when_its_operation_returns_unless_the_operation_holds_it()
    {
        Step(line.Return);
        Step(line.Return);
        Step(result => { line.Hold(result); line.Return(result); });
        Step(line.Return);
        Assert.Equal(["one", "two"], taken);

        line.Finish("two");
        Step(line.Return);
        Step(line.Return);
        Assert.Equal(["one", "two", "three"], taken);
    }

    [Fact]
    public void An_operation_that_finishes_too_late_doesnt_finish_the_next_result()
    {
        // After half a minute, a result that isn't finished is given up.
        for (var second = 0; second < 31; second++) Step(_ => { });
        Assert.Equal(["one"], taken);
        Step(_ => { });
        Step(_ => { });
        Assert.Equal(["one", "two"], taken);

        line.Finish("one");
        Step(_ => { });
        Step(_ => { });
        Assert.Equal(["one", "two"], taken);

        line.Finish("two");
        Step(_ => { });
        Step(_ => { });
        Assert.Equal(["one", "two", "three"], taken);
    }
}

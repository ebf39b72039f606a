using BenchmarkDotNet.Attributes;
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Toolchains.InProcess.Emit;
using Quorvel.Bench;

[assembly: Config(typeof(InProcess))]

namespace Quorvel.Bench;

/// <summary>Runs all benchmarks in this process, which takes seconds instead of minutes.</summary>
public sealed class InProcess : ManualConfig
{
    public InProcess() => AddJob(Job.ShortRun.WithIterationCount(10).WithToolchain(InProcessEmitToolchain.Instance));
}

using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.Loader;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Quorvel.Tests.Worlds", "Quorvel.Tests")]

namespace Quorvel.Tests;

/// <summary>
/// Runs the tests of <see cref="ClientTrees"/> in several worlds at once. Each world loads the game's assemblies for itself, so it has its own copy of
/// everything that is static in the game. Within a world, the tests run one after another. Meanwhile, all other tests run as usual.
/// </summary>
public sealed class Worlds(IMessageSink messages) : XunitTestFramework(messages)
{
    /// <summary>The largest number of worlds. Each one compiles the game once more and takes memory, so more than eight would gain nothing.</summary>
    private static readonly int most = Math.Clamp(Environment.ProcessorCount, 1, 8);

    protected override ITestFrameworkExecutor CreateExecutor(AssemblyName name) => new Executor(name, SourceInformationProvider, DiagnosticMessageSink);

    private sealed class Executor(AssemblyName name, ISourceInformationProvider sources, IMessageSink messages) : XunitTestFrameworkExecutor(name, sources, messages)
    {
        protected override async void RunTestCases(IEnumerable<IXunitTestCase> tests, IMessageSink results, ITestFrameworkExecutionOptions options)
        {
            using var runner = new Runner(TestAssembly, tests, DiagnosticMessageSink, results, options);
            await runner.RunAsync();
        }
    }

    private sealed class Runner(ITestAssembly assembly, IEnumerable<IXunitTestCase> tests, IMessageSink messages, IMessageSink results, ITestFrameworkExecutionOptions options)
        : XunitTestAssemblyRunner(assembly, tests, messages, results, options)
    {
        protected override async Task<RunSummary> RunTestCollectionsAsync(IMessageBus bus, CancellationTokenSource cancel)
        {
            var tests = TestCases.ToLookup(test => test.TestMethod.TestClass.TestCollection.DisplayName == ClientTrees.Name);
            var waiting = new ConcurrentQueue<string>(tests[true].OrderByDescending(test => test.Traits.ContainsKey(ClientTrees.Long)).Select(SerializationHelper.Serialize));
            var worlds = Enumerable.Range(0, Math.Min(most, waiting.Count)).Select(_ => Task.Run(() => RunWorld(waiting, new Part(bus), cancel))).ToArray();

            TestCases = tests[false];
            var summary = await base.RunTestCollectionsAsync(bus, cancel);
            foreach (var world in worlds) summary.Aggregate(await world);
            Afterwards.End();
            return summary;
        }

        /// <summary>Makes a new world, which runs one waiting test after another until none is left.</summary>
        private async Task<RunSummary> RunWorld(ConcurrentQueue<string> waiting, IMessageBus bus, CancellationTokenSource cancel)
        {
            var summary = new RunSummary();
            var world = new World();
            using var here = world.EnterContextualReflection();
            while (!cancel.IsCancellationRequested && waiting.TryDequeue(out var next))
            {
                // Because the test is deserialized in this world, it uses this world's classes.
                var test = SerializationHelper.Deserialize<IXunitTestCase>(next);
                // Results are matched to the test by this id, which is computed when it's first read. Later it would be different, because running the
                // test converts its arguments to the types of the method's parameters.
                _ = test.UniqueID;
                summary.Aggregate(await new XunitTestCollectionRunner(
                    test.TestMethod.TestClass.TestCollection, [test], DiagnosticMessageSink, bus, TestCaseOrderer, new ExceptionAggregator(Aggregator), cancel).RunAsync());
            }
            world.End();
            return summary;
        }
    }

    private sealed class World : AssemblyLoadContext
    {
        public void End() => Run(Afterwards.End);

        /// <summary>Calls this world's version of the method.</summary>
        public void Run(Delegate method, params object[] arguments) =>
            LoadFromAssemblyName(method.Method.Module.Assembly.GetName()).GetType(method.Method.DeclaringType.FullName).GetMethod(method.Method.Name, BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
                .Invoke(null, BindingFlags.DoNotWrapExceptions, null, arguments, null);

        protected override Assembly Load(AssemblyName name) =>
            name.Name.StartsWith("Quorvel") ? LoadFromAssemblyPath(Path.Combine(AppContext.BaseDirectory, name.Name + ".dll")) : null;
    }

    /// <summary>Runs a static method in a new world, where the game hasn't read its tables yet.</summary>
    public static void Anew(Delegate method, params object[] arguments)
    {
        var world = new World();
        using var here = world.EnterContextualReflection();
        try
        {
            world.Run(method, arguments);
        }
        finally
        {
            world.End();
        }
    }

    /// <summary>
    /// Passes on only messages about single tests. Each test runs as a collection of its own, so the start and the end of its collection, class and
    /// method would otherwise be reported again for every test.
    /// </summary>
    private sealed class Part(IMessageBus bus) : IMessageBus
    {
        public bool QueueMessage(IMessageSinkMessage message) =>
            message is ITestCollectionStarting or ITestCollectionFinished or ITestClassStarting or ITestClassFinished or ITestMethodStarting or ITestMethodFinished || bus.QueueMessage(message);

        public void Dispose()
        {
        }
    }
}

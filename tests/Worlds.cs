using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.Loader;
using Xunit.Abstractions;
using Xunit.Sdk;

[assembly: TestFramework("Quorvel.Tests.Worlds", "Quorvel.Tests")]

namespace Quorvel.Tests;

/// <summary>
/// Runs the tests of <see cref="ClientTrees"/> in several worlds at once. Each world loads the game's assemblies for itself, so that whatever is
/// static in the game exists once in each of them, and within a world one test follows the other. Meanwhile, all other tests run as usual.
/// </summary>
public sealed class Worlds(IMessageSink messages) : XunitTestFramework(messages)
{
    /// <summary>With more worlds, the time gained would be lost on compiling the game once more for each, and they would take more memory.</summary>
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

        /// <summary>Runs tests in a new world, which takes the next one whenever it has finished one.</summary>
        private async Task<RunSummary> RunWorld(ConcurrentQueue<string> waiting, IMessageBus bus, CancellationTokenSource cancel)
        {
            var summary = new RunSummary();
            var world = new World();
            using var here = world.EnterContextualReflection();
            while (!cancel.IsCancellationRequested && waiting.TryDequeue(out var next))
            {
                // When the test is read in this world, it refers to this world's classes.
                var test = SerializationHelper.Deserialize<IXunitTestCase>(next);
                // The results are known by this id. If it were read later it would be different, because the test converts its arguments to what the
                // method wants.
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
            name.Name.StartsWith("Quorvel.") ? LoadFromAssemblyPath(Path.Combine(AppContext.BaseDirectory, name.Name + ".dll")) : null;
    }

    /// <summary>Runs a static method in a world of its own, where nothing has been made from the tables yet.</summary>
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
    /// Passes on what happens to tests. Without it, the collection, its classes and their methods would begin and end once for each test.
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

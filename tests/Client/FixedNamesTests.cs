using Quorvel.Client;

namespace Quorvel.Tests;

/// <summary>Compares only names: a method whose parameters have changed, or a field whose type has changed, isn't noticed.</summary>
public class FixedNamesTests
{
    private const string List = "tests/Client/fixedNames.txt";

    [Fact]
    public void No_name_that_other_programs_may_use_is_missing()
    {
        var types = typeof(DataEngine).Assembly.GetExportedTypes().ToLookup(type => type.Name);
        var missing = new List<string>();
        foreach (var line in File.ReadLines(Path.Combine(TestClient.ProjectFolder, List)).Where(line => line is not ([] or ['#', ..])))
        {
            var names = line.Split([':', ' '], StringSplitOptions.RemoveEmptyEntries);
            if (!types.Contains(names[0])) missing.Add(names[0]);
            else missing.AddRange(names[1..].Except(types[names[0]].SelectMany(NamesIn)).Select(name => $"{names[0]}.{name}"));
        }
        Assert.True(missing.Count == 0, $"""
            Other programs may use these names, which the client no longer has:
            {string.Join('\n', missing)}
            Put them back, even if nothing in this project uses them. New names may stand next to them. {List} contains all names that must stay.
            """);
    }

    /// <summary>The names of all public members. The static members and nested types of base classes can be found only there.</summary>
    private static IEnumerable<string> NamesIn(Type type) =>
        type is null ? [] : type.GetMembers().Select(member => member.Name).Concat(NamesIn(type.BaseType));
}

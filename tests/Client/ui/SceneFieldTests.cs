using System.Reflection;
using System.Reflection.Emit;
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

/// <summary>
/// If nothing sets a field of <see cref="UIEngine"/> that should hold a screen, the field stays null. Code that first checks whether the screen exists
/// would then silently do nothing.
/// </summary>
public class SceneFieldTests
{
    private const BindingFlags Declared = BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    [Fact]
    public void Each_field_that_holds_a_screen_is_set_by_the_scene_or_by_code()
    {
        var types = typeof(UIEngine).Assembly.GetTypes();
        var written = types.SelectMany(type => type.GetMethods(Declared).Concat<MethodBase>(type.GetConstructors(Declared))).SelectMany(WrittenBy).ToHashSet();

        var forgotten = typeof(UIEngine).GetFields(Declared)
            .Where(field => field.FieldType == typeof(SceneObject) || field.FieldType.IsSubclassOf(typeof(Behaviour)))
            .Where(field => field.GetCustomAttribute<SceneAttribute>() is null && !written.Contains(field.MetadataToken)).Select(field => field.Name).ToArray();

        Assert.True(forgotten.Length == 0, "These fields need [Scene], or [Scene(Optional = true)] as long as no file describes their screen: " + string.Join(", ", forgotten));
    }

    /// <summary>The tokens of the fields that the method sets, and a few other numbers that only look like such tokens.</summary>
    private static IEnumerable<int> WrittenBy(MethodBase method)
    {
        var code = method.GetMethodBody()?.GetILAsByteArray() ?? [];
        for (var at = 0; at + 4 < code.Length; at++)
            if (code[at] == OpCodes.Stfld.Value) yield return BitConverter.ToInt32(code, at + 1);
    }
}

using System.Reflection;

namespace Quorvel.Client;

/// <summary>Finds, by its exact name, the method that handles a command or a result.</summary>
internal static class NamedOperation
{
    /// <summary>The object's public method with that name and signature, or null.</summary>
    public static T Find<T>(object target, string name) where T : Delegate
    {
        var argument = typeof(T).GenericTypeArguments[0];
        return target.GetType().GetMethod(name, BindingFlags.Public | BindingFlags.Instance, [argument])?.CreateDelegate<T>(target);
    }
}

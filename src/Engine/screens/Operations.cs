using System.Reflection;

namespace Quorvel.Engine;

/// <summary>
/// The operations that an event can call. "CtlLoginUI.close" calls "close" on the nearest CtlLoginUI, on the object itself or above it.
/// "guideUI/councilTab.press" calls "press" on a behavior of the object "guideUI/councilTab". "loginUI.show" and "loginUI.hide" show and hide
/// the object "loginUI". A value for the operation may follow in parentheses.
/// </summary>
internal static class Operations
{
    /// <summary>
    /// Connects an event to an operation. Returns a description of the fault, or null if there is none. "named" becomes the object that the text
    /// names, or null if it names none.
    /// </summary>
    public static string? Connect(Behaviour source, EventInfo happening, string text, Names names, out SceneObject? named)
    {
        named = null;
        var open = text.IndexOf('(');
        var argument = open >= 0 && text[^1] == ')' ? text[(open + 1)..^1] : null;
        var called = argument is null ? text : text[..open];
        var dot = called.LastIndexOf('.');
        if (dot <= 0) return $"\"{text}\" is not an operation such as CtlLoginUI.close";
        var (owner, name) = (called[..dot], called[(dot + 1)..]);

        Behaviour? target = null;
        if (BehaviourClass.Find(owner) is { } type)
        {
            for (var at = source.Object; at is not null && target is null; at = at.Parent)
                target = at.Behaviours.FirstOrDefault(b => type.Type.IsInstanceOfType(b));
            if (target is null) return $"no {owner} on {source.Object.Name} or above it";
        }
        else
        {
            named = names.Search(source.Object, owner);
            if (named is not { } item) return $"there is no \"{owner}\"";
            if (name is "show" or "hide")
            {
                var show = name == "show";
                Add(source, happening, () => item.Active = show);
                return null;
            }
            target = item.Behaviours.FirstOrDefault(b => Find(b, name) is not null);
        }
        return target is not null && Find(target, name) is { } method ? Connect(source, happening, target, method, called, argument) : $"{owner} has no operation {name}";
    }

    private static string? Connect(Behaviour source, EventInfo happening, Behaviour target, MethodInfo method, string called, string? argument)
    {
        var parameters = method.GetParameters();
        object[]? values = null;
        if (argument is not null)
        {
            if (parameters.Length != 1) return $"{called} doesn't take exactly one value";
            try
            {
                values = [PlainValues.Parse(argument, parameters[0].ParameterType)];
            }
            catch (FormatException exception)
            {
                return exception.Message;
            }
        }
        else if (Delegate.CreateDelegate(happening.EventHandlerType!, target, method, throwOnBindFailure: false) is { } direct)
        {
            happening.AddEventHandler(source, direct);
            return null;
        }
        else if (parameters.Length > 0) return $"{called} wants a value that the event doesn't give";
        Add(source, happening, () => method.Invoke(target, BindingFlags.DoNotWrapExceptions, null, values, null));
        return null;
    }

    private static MethodInfo? Find(Behaviour target, string name)
    {
        try
        {
            return target.GetType().GetMethod(name, BindingFlags.Instance | BindingFlags.Public);
        }
        catch (AmbiguousMatchException)
        {
            return target.GetType().GetMethod(name, Type.EmptyTypes);
        }
    }

    private static void Add(Behaviour source, EventInfo happening, Action action)
    {
        var handler = happening.EventHandlerType!;
        happening.AddEventHandler(source, handler == typeof(Action)
            ? action
            : (Delegate)Valued.MakeGenericMethod(handler.GetGenericArguments()).Invoke(null, [action])!);
    }

    private static readonly MethodInfo Valued = typeof(Operations).GetMethod(nameof(WithValue), BindingFlags.Static | BindingFlags.NonPublic)!;

    private static Action<T> WithValue<T>(Action action) => _ => action();
}

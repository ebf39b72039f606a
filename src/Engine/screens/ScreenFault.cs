namespace Quorvel.Engine;

/// <summary>A fault in a screen file.</summary>
public readonly record struct ScreenFault(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}

/// <summary>Thrown when a template can't be built. The message lists all faults.</summary>
public sealed class ScreenException(IReadOnlyList<ScreenFault> faults) : Exception(string.Join('\n', faults))
{
    public IReadOnlyList<ScreenFault> Faults { get; } = faults;
}

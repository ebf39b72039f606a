namespace Quorvel.Engine;

/// <summary>Something wrong in a screen file.</summary>
public readonly record struct ScreenFault(string File, int Line, string Message)
{
    public override string ToString() => $"{File}:{Line}: {Message}";
}

/// <summary>A template can't be built: the message lists every fault.</summary>
public sealed class ScreenException(IReadOnlyList<ScreenFault> faults) : Exception(string.Join('\n', faults))
{
    public IReadOnlyList<ScreenFault> Faults { get; } = faults;
}

namespace Quorvel.Engine;

/// <summary>Something that can be heard, ready a moment after it was asked for.</summary>
public sealed class SoundClip
{
    internal SoundClip(string name) => Name = name;

    public string Name { get; }

    public bool Ready { get; private set; }

    /// <summary>True when its content is damaged; it stays silent.</summary>
    public bool Failed { get; private set; }

    /// <summary>In seconds; 0 until it is ready.</summary>
    public double Length { get; private set; }
}

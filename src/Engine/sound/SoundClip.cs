namespace Quorvel.Engine;

/// <summary>Something that can be heard, ready a moment after it was asked for.</summary>
public sealed class SoundClip
{
    private volatile Samples? samples;
    private volatile bool ready;
    private volatile string? fault;
    private double length;

    internal SoundClip(string name, Func<byte[]> read, bool heard)
    {
        Name = name;
        // Without a listener only the length matters, and that is known at once.
        if (heard) Task.Run(() => Prepare(read, heard));
        else Prepare(read, heard);
    }

    public string Name { get; }

    public bool Ready => ready;

    /// <summary>True when its content is damaged; it stays silent.</summary>
    public bool Failed => fault is not null;

    /// <summary>What is wrong with damaged content, and where.</summary>
    public string? Fault => fault;

    /// <summary>In seconds; 0 until it is ready.</summary>
    public double Length => ready ? length : 0;

    internal Samples? Samples => samples;

    private void Prepare(Func<byte[]> read, bool heard)
    {
        try
        {
            var content = SoundContent.Open(Name, read());
            if (heard) samples = content.Render();
            length = samples?.Length ?? content.Length;
            ready = true;
        }
        catch (Exception damage)
        {
            fault = damage.Message;
            Log.Error($"The sound {Name} can't be played: {fault}");
        }
    }
}

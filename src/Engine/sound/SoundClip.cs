namespace Quorvel.Engine;

/// <summary>A sound. It is prepared in the background, so it can't be played at once when it is first asked for.</summary>
public sealed class SoundClip
{
    private volatile Samples? samples;
    private volatile bool ready;
    private volatile string? fault;
    private double length;

    internal SoundClip(string name, Func<byte[]> read, bool heard)
    {
        Name = name;
        // If it is never heard, only the length is needed, and that is quickly found.
        if (heard) Task.Run(() => Prepare(read, heard));
        else Prepare(read, heard);
    }

    public string Name { get; }

    public bool Ready => ready;

    /// <summary>True when the clip's content is damaged. The clip stays silent then.</summary>
    public bool Failed => fault is not null;

    /// <summary>What is wrong with a damaged clip, and where. Null if it isn't damaged.</summary>
    public string? Fault => fault;

    /// <summary>The length in seconds, or 0 until the clip is ready.</summary>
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

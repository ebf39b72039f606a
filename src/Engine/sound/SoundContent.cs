namespace Quorvel.Engine;

/// <summary>The content of a clip: a recipe from which the sound is computed, or a recorded file.</summary>
internal abstract class SoundContent
{
    /// <summary>In seconds.</summary>
    public abstract double Length { get; }

    /// <summary>Computes the sound. This takes a while, so it is for background threads.</summary>
    public abstract Samples Render();

    /// <summary>Recognizes the kind of content by its first bytes. Throws an exception if the content is damaged or of an unknown kind.</summary>
    public static SoundContent Open(string name, byte[] bytes) => bytes switch
    {
        [(byte)'O', (byte)'g', (byte)'g', (byte)'S', ..] => new OggFile(bytes),
        [(byte)'I', (byte)'D', (byte)'3', ..] or [0xFF, >= 0xE0, ..] => new Mp3File(bytes),
        _ => SoundRecipe.Parse(name, bytes),
    };
}

namespace Quorvel.Engine;

/// <summary>The tones and noises that make up the sound of a note.</summary>
internal sealed class Instrument
{
    private readonly List<Ingredient> ingredients = [];

    public Instrument(ArtNode node)
    {
        foreach (var part in node.Children)
            ingredients.Add(part.Kind switch
            {
                "Tone" => new Tone(part),
                "Hiss" => new Hiss(part),
                _ => throw part.Fault("isn't part of an instrument"),
            });
        if (ingredients.Count == 0) throw node.Fault("has no tones");
    }

    /// <summary>How long a note sounds, in seconds, including the time in which it fades after its release.</summary>
    public double Length(double hold) => ingredients.Max(part => part.Length(hold));

    public void Begin(double pitch, double hold, float left, float right, List<Ringing> ringing)
    {
        foreach (var part in ingredients) ringing.Add(part.Begin(pitch, hold, left, right));
    }
}

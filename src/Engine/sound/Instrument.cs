namespace Quorvel.Engine;

/// <summary>What makes a note heard: tones and noises.</summary>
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

    /// <summary>In seconds, including everything that rings on after the note is released.</summary>
    public double Length(double hold) => ingredients.Max(part => part.Length(hold));

    /// <summary>Adds everything that is heard of a new note to what is ringing.</summary>
    public void Begin(double pitch, double hold, float left, float right, List<Ringing> ringing)
    {
        foreach (var part in ingredients) ringing.Add(part.Begin(pitch, hold, left, right));
    }
}

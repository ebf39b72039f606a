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

    /// <summary>In seconds, with all that rings on after the note is let go.</summary>
    public double Length(double hold) => ingredients.Max(part => part.Length(hold));

    public float[] Render(double pitch, double hold)
    {
        var note = new float[(int)(Length(hold) * Mixer.Rate) + 1];
        foreach (var part in ingredients) part.AddTo(note.AsSpan((int)(part.Late * Mixer.Rate)), pitch, hold);
        // What is cut off at the end is too quiet to hear, but a step there isn't.
        var fade = Math.Min(note.Length, Mixer.Rate / 200);
        for (var i = 0; i < fade; i++) note[^(i + 1)] *= (float)i / fade;
        return note;
    }
}

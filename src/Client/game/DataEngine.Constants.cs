namespace Quorvel.Client;

/// <summary>The game's named constants, which the server sets. A missing constant is logged and reads as 0 or as an empty text.</summary>
public partial class DataEngine
{
    /// <summary>The value of a constant that is stored in hundredths.</summary>
    public virtual float getConstPercent(string key) => (constant(key, nameof(getConstPercent)) is { } value ? (int)value.GetNumber() : 0) / 100f;

    public virtual int getConstInt(string key) => constant(key, nameof(getConstInt)) is { } value ? value.GetNumber() : 0;

    public virtual string getConstStr(string key) => constant(key, "@" + nameof(getConstStr))?.str ?? "";

    private XSONObject constant(string key, string reader)
    {
        var value = d.db["gameSettings"]?["constControl"]?[key];
        if (value is null) xDebug.LogError("unknown key " + reader);
        return value;
    }
}

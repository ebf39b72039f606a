using System.Globalization;
using System.Text;
using Quorvel.Client;

namespace Quorvel.Desktop;

/// <summary>The options that the player set when he started the game, as arguments such as --data or environment variables such as QUORVEL_DATA.</summary>
public sealed class Options
{
    private const string Prefix = "QUORVEL_";

    private static readonly (string Name, string? Value, string Help)[] Known =
    [
        ("data", "FOLDER", "keep the game's files in this folder"),
        ("server", "ADDRESS", "play on this server instead of the built-in one"),
        ("language", "CODE", "the language for new players, such as \"en-GB\" or \"fr\"; otherwise the system's"),
        ("ahead", "TIME", "for developers: move the built-in server's clock forward, for example by 90m, 4h or 2d"),
        ("no-opengl", null, "draw without the graphics card"),
        ("quit-after-first-screen", null, "quit as soon as the first screen is shown; fails if that takes more than 30 seconds"),
        ("version", null, "print the version"),
        ("help", null, "print this text"),
    ];

    private readonly Dictionary<string, string> chosen = [];

    /// <summary>What is wrong with the player's choice. Null if nothing is.</summary>
    public string? Fault { get; private set; }

    public static Options Read(string[] arguments, Func<string, string?> environment)
    {
        var options = new Options();
        foreach (var (name, _, _) in Known)
            if (environment(Variable(name)) is { Length: > 0 } value) options.chosen[name] = value;
        for (var i = 0; i < arguments.Length && options.Fault is null; i++) options.Take(arguments, ref i);
        if (options["server"] is { } server && !ServerAddress.TryParse(server, out _))
            options.Fault ??= $"--server needs an address such as example.org:{ServerAddress.UsualPort}, not {server}";
        options.TakeAhead();
        return options;
    }

    /// <summary>The value of an option, or null if the player hasn't chosen it. For options that take no value, use <see cref="Has"/>.</summary>
    public string? this[string name] => chosen.GetValueOrDefault(name);

    public bool Has(string name) => chosen.ContainsKey(name);

    /// <summary>How far to set the built-in server's clock ahead.</summary>
    public TimeSpan Ahead { get; private set; }

    public static string Version => typeof(Options).Assembly.GetName().Version!.ToString(3);

    public static string Help
    {
        get
        {
            var text = new StringBuilder("Quorvel, a war strategy game, fought over the world's real cities\n\nOptions:\n");
            foreach (var (name, value, help) in Known) text.Append($"  {$"--{name} {value}",-28}{help}\n");
            return text.Append($"\nEach can also be set by an environment variable, such as {Variable("data")}.").ToString();
        }
    }

    private void Take(string[] arguments, ref int at)
    {
        var (name, value) = arguments[at].Split('=', 2) is [var left, var right] ? (left, right) : (arguments[at], null);
        var known = Array.Find(Known, option => name == "--" + option.Name);
        if (known.Name is null) Fault = $"Unknown option: {name}";
        else if (known.Value is null && value is not null) Fault = $"{name} takes no value";
        else if (known.Value is null) chosen[known.Name] = "";
        else if (value is not null || ++at < arguments.Length) chosen[known.Name] = value ?? arguments[at];
        else Fault = $"{name} needs a value: {known.Value}";
    }

    private void TakeAhead()
    {
        if (this["ahead"] is not { } text) return;
        if (Has("server")) Fault ??= "--ahead moves the clock of the built-in server, not of the one that --server names";
        // Only a few digits are allowed, since a clock that was set too far ahead can't be set back.
        var unit = text.LastOrDefault() switch { 'm' => TimeSpan.FromMinutes(1), 'h' => TimeSpan.FromHours(1), 'd' => TimeSpan.FromDays(1), _ => default };
        if (unit != default && text.Length <= 5 && ushort.TryParse(text[..^1], NumberStyles.None, CultureInfo.InvariantCulture, out var count)) Ahead = count * unit;
        else Fault ??= $"--ahead needs up to four digits with m, h or d for minutes, hours or days, such as 90m, 4h or 2d, not {text}";
    }

    private static string Variable(string name) => Prefix + name.Replace('-', '_').ToUpperInvariant();
}

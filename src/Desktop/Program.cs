using System.Globalization;
using Quorvel.Desktop;

// The game writes and reads its numbers and times alike on every system.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
Terminal.Open();
var options = Options.Read(args, Environment.GetEnvironmentVariable);
if (options.Fault is not null)
{
    Console.Error.WriteLine($"{options.Fault}\n\n{Options.Help}");
    return 2;
}
if (options.Has("help")) Console.WriteLine(Options.Help);
else if (options.Has("version")) Console.WriteLine(Options.Version);
else return Game.Run(options);
return 0;

using System.Globalization;
using Quorvel.Desktop;

// The game writes and reads its numbers and times the same way on every system.
CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
Terminal.Open();
var options = Options.Read(args, Environment.GetEnvironmentVariable);
if (options.Fault is not null) Console.Error.WriteLine(Options.Help + "\n");
else if (options.Has("help"))
{
    Console.WriteLine(Options.Help);
    return 0;
}
else if (options.Has("version"))
{
    Console.WriteLine(Options.Version);
    return 0;
}
return Game.Run(options);

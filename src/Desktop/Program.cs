using Quorvel.Desktop;

var options = Options.Read(args, Environment.GetEnvironmentVariable);
if (options.Fault is not null)
{
    Console.Error.WriteLine($"{options.Fault}\n\n{Options.Help}");
    return 2;
}
if (options.Has("help")) Console.WriteLine(Options.Help);
else if (options.Has("version")) Console.WriteLine(typeof(Options).Assembly.GetName().Version?.ToString(3));
else return Game.Run(options);
return 0;

using BenchmarkDotNet.Running;
using Quorvel.Bench;

return args is ["sprites", .. var rest]
    ? SpriteSheet.Write(rest)
    : BenchmarkSwitcher.FromAssembly(typeof(SpriteSheet).Assembly).Run(args).Any() ? 0 : 1;

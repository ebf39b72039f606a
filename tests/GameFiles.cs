using System.Runtime.CompilerServices;

namespace Quorvel.Tests;

internal static class GameFiles
{
    /// <summary>Makes the game's packaged files available before the first test runs.</summary>
    [ModuleInitializer]
    internal static void Register() => RuntimeHelpers.RunModuleConstructor(typeof(Quorvel.Client.GameBehaviour).Module.ModuleHandle);
}

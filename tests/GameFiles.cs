using System.Runtime.CompilerServices;

namespace Quorvel.Tests;

internal static class GameFiles
{
    /// <summary>Provides the game's packaged files for every test, whichever runs first.</summary>
    [ModuleInitializer]
    internal static void Register() => RuntimeHelpers.RunModuleConstructor(typeof(Quorvel.Client.GameBehaviour).Module.ModuleHandle);
}

using System.Runtime.CompilerServices;

namespace Quorvel.Tests;

internal static class GameFiles
{
    /// <summary>The game's packaged files are there for every test, whichever runs first.</summary>
    [ModuleInitializer]
    internal static void Register() => RuntimeHelpers.RunModuleConstructor(typeof(Quorvel.Client.GameBehaviour).Module.ModuleHandle);
}

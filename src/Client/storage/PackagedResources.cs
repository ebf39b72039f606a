using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using Quorvel.Engine;

namespace Quorvel.Client;

internal static class PackagedResources
{
    /// <summary>Runs before any other code of the game, so that its resources and behaviors are always available.</summary>
    [ModuleInitializer]
    [SuppressMessage("Usage", "CA2255", Justification = "Only this assembly knows that it carries resources.")]
    internal static void Register()
    {
        Resources.Register(typeof(PackagedResources).Assembly);
        Screens.Register(typeof(PackagedResources).Assembly);
    }
}

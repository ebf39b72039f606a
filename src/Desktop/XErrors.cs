using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Quorvel.Desktop;

/// <summary>
/// Under X11, any error that the display reports normally ends the program at once. A graphics driver that doesn't work causes such an error while SDL
/// looks for OpenGL. If it is ignored, SDL says that there is no OpenGL.
/// </summary>
internal static unsafe partial class XErrors
{
    public static T Ignore<T>(Func<T> work)
    {
        var before = XSetErrorHandler(&Take);
        try
        {
            return work();
        }
        finally
        {
            XSetErrorHandler(before);
        }
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Take(nint display, nint error) => 0;

    /// <summary>SDL loads the library by this name, too.</summary>
    [LibraryImport("libX11.so.6")]
    private static partial delegate* unmanaged[Cdecl]<nint, nint, int> XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}

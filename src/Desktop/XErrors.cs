using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Quorvel.Desktop;

/// <summary>
/// Normally, any error that the X server reports ends the program at once. While SDL looks for OpenGL, a graphics driver that doesn't work causes
/// such an error. If it is ignored, SDL says that there is no OpenGL.
/// </summary>
internal static unsafe partial class XErrors
{
    public static void Ignore(bool ignored) => XSetErrorHandler(ignored ? &Take : null);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Take(nint display, nint error) => 0;

    [LibraryImport("libX11.so.6")]
    private static partial nint XSetErrorHandler(delegate* unmanaged[Cdecl]<nint, nint, int> handler);
}

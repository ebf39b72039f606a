using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>
/// X11 reports each press twice: at once for the mouse, and again for the pointer when the window manager has let it through. If a very short click has
/// ended by then, SDL takes the second report for another click. Both reports carry the time of the press, so the second one can be left out. Two clicks may
/// carry the same time, too, if the display was busy meanwhile, so no report for the mouse is ever left out.
/// </summary>
public static unsafe class XClicks
{
    private const int OfExtension = 35, Press = 4, LeftButton = 1;

    /// <summary>A window manager that takes longer than this many milliseconds has crashed.</summary>
    private const uint Latest = 10_000;

    /// <summary>The time of the last press, in milliseconds. It begins anew after 49 days.</summary>
    private static uint last;

    public static void CountOnce() => SDL_SetX11EventHook(&Take, 0);

    /// <summary>Returns false for the second report of a press.</summary>
    public static bool IsNew(nint reported)
    {
        var report = (Report*)reported;
        if (report->Type != OfExtension || report->Kind != Press || report->Details is null || report->Details->Button != LeftButton) return true;
        var time = (uint)report->Details->Time;
        if (report->Details->Device != report->Details->Source && last - time < Latest) return false;
        last = time;
        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static SDLBool Take(nint data, nint reported) => IsNew(reported);

    private struct Report
    {
        public int Type;
        public nint Serial;
        public int Sent;
        public nint Display;
        public int Extension, Kind, Cookie;
        public Details* Details;
    }

    private struct Details
    {
        public int Type;
        public nint Serial;
        public int Sent;
        public nint Display;
        public int Extension, Kind;
        public nint Time;
        public int Device, Source, Button;
    }
}

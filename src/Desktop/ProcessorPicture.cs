/*
 * Draws the stage with Skia on the processor and has SDL show the parts that changed. Each Draw
 * asks SDL for the window's surface and rebuilds the Skia surface if that memory is no longer the
 * same. Skia draws straight into the window's memory if it knows the pixel format, otherwise into
 * a surface in between, from which Show copies.
 */
using Quorvel.Engine;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>The window's content, drawn by the processor. Where possible, it is drawn directly into the memory that the system shows.</summary>
internal sealed unsafe class ProcessorPicture(SDL_Window* window) : Picture
{
    private SDL_Surface* shown;
    private SDL_Surface* own;
    private nint pixels;
    private SKSurface? surface;

    public override void Draw(Stage stage)
    {
        // The system may hand out new memory after any change of the window.
        var now = SDL_GetWindowSurface(window);
        if (now is null) throw new InvalidOperationException("The window can't be drawn on: " + SDL_GetError());
        // Memory of another size can lie at the same address, so the size is compared too.
        if (surface is null || now != shown || now->pixels != pixels || surface.Canvas.DeviceClipBounds.Size != new SKSizeI(now->w, now->h))
        {
            Renew(now);
            // New memory lacks the earlier frames, so redrawing only the latest changes would
            // leave the rest of the window wrong.
            stage.Invalidate();
        }
        Show(stage.DrawChanges(surface!.Canvas));
    }

    private void Renew(SDL_Surface* now)
    {
        Drop();
        shown = now;
        pixels = now->pixels;
        var colors = Colors(now->format);
        if (colors == SKColorType.Unknown)
        {
            own = SDL_CreateSurface(now->w, now->h, SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888);
            // Without this, SDL takes a display with 10 bits per color for an HDR display, and all colors become pale.
            SDL_SetSurfaceColorspace(now, SDL_Colorspace.SDL_COLORSPACE_SRGB);
        }
        var drawn = own is null ? now : own;
        var info = new SKImageInfo(drawn->w, drawn->h, own is null ? colors : SKColorType.Bgra8888, SKAlphaType.Premul);
        surface = SKSurface.Create(info, drawn->pixels, drawn->pitch) ?? throw new InvalidOperationException("The window's memory can't be drawn on");
    }

    private void Show(ReadOnlySpan<SKRectI> changed)
    {
        var places = stackalloc SDL_Rect[changed.Length];
        for (var i = 0; i < changed.Length; i++)
        {
            places[i] = new SDL_Rect { x = changed[i].Left, y = changed[i].Top, w = changed[i].Width, h = changed[i].Height };
            // Both surfaces have the same size, so one rectangle serves both; the blit converts
            // the pixel format.
            if (own is not null) SDL_BlitSurface(own, &places[i], shown, &places[i]);
        }
        if (changed.Length > 0) SDL_UpdateWindowSurfaceRects(window, places, changed.Length);
    }

    public override void Dispose() => Drop();

    /// <summary>
    /// Skia's surface goes first, because it may point into the pixels of "own". The window's
    /// surface belongs to SDL and isn't destroyed here.
    /// </summary>
    private void Drop()
    {
        surface?.Dispose();
        surface = null;
        if (own is not null) SDL_DestroySurface(own);
        own = null;
    }

    /// <summary>
    /// SDL names these formats from the highest bit down, Skia by the order of bytes: in
    /// little-endian memory, XRGB8888 lies as B, G, R, X.
    /// </summary>
    private static SKColorType Colors(SDL_PixelFormat format) => format switch
    {
        SDL_PixelFormat.SDL_PIXELFORMAT_XRGB8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ARGB8888 => SKColorType.Bgra8888,
        SDL_PixelFormat.SDL_PIXELFORMAT_XBGR8888 or SDL_PixelFormat.SDL_PIXELFORMAT_ABGR8888 => SKColorType.Rgba8888,
        _ => SKColorType.Unknown,
    };
}

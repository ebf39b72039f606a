using Quorvel.Engine;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>The program's one window: its place, its size in pixels and its picture.</summary>
internal sealed unsafe class Window : IDisposable
{
    private const string PlaceKey = "Window", RefusedKey = "OpenGLRefused";

    /// <summary>
    /// If OpenGL is missing or too slow, it isn't tried again for this many days, since even a failed try leaves its libraries in memory. On
    /// Windows it is tried at every start, because the graphics card is sometimes missing only for a while, for instance during an update of its driver.
    /// </summary>
    private static readonly int RefusedDays = OperatingSystem.IsWindows() ? 0 : 30;

    private readonly Picture picture;
    private WindowPlace place;

    public Window(bool openGl)
    {
        place = StartPlace(out var smallest);
        picture = Open(openGl);
        SDL_SetWindowMinimumSize(Handle, smallest.Width, smallest.Height);
        SDL_SetWindowPosition(Handle, place.Box.Left, place.Box.Top);
        if (place.Maximized) SDL_MaximizeWindow(Handle);
        if (place.FullScreen) SDL_SetWindowFullscreen(Handle, true);
        SDL_ShowWindow(Handle);
        Measure();
    }

    public SDL_Window* Handle { get; private set; }

    public int PixelWidth { get; private set; }

    public int PixelHeight { get; private set; }

    /// <summary>Device pixels per unit of length in the system's pointer events.</summary>
    public float Density { get; private set; } = 1;

    /// <summary>How long the display shows each frame.</summary>
    public double RefreshSeconds { get; private set; } = 1.0 / 60;

    /// <summary>Whether <see cref="Draw"/> waits until the display can take the next frame.</summary>
    public bool WaitsForDisplay => picture.WaitsForDisplay;

    public bool Visible => (SDL_GetWindowFlags(Handle) & (SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED)) == 0;

    public bool Minimized => (SDL_GetWindowFlags(Handle) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0;

    public void Draw(Stage stage) => picture.Draw(stage);

    public void SetIcon(Sprite sprite)
    {
        using var small = Draw(sprite, 32);
        using var large = Draw(sprite, 128);
        var first = Copy(small);
        var second = Copy(large);
        SDL_AddSurfaceAlternateImage(first, second);
        SDL_SetWindowIcon(Handle, first);
        SDL_DestroySurface(second);
        SDL_DestroySurface(first);
    }

    private static SKBitmap Draw(Sprite sprite, int size)
    {
        var bitmap = new SKBitmap(size, size, SKColorType.Rgba8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(bitmap);
        sprite.Draw(canvas, new SKRect(0, 0, size, size), SKColors.White);
        return bitmap;
    }

    /// <summary>Copies the pixels, because SDL keeps the larger icon for as long as the window exists.</summary>
    private static SDL_Surface* Copy(SKBitmap bitmap)
    {
        var shared = SDL_CreateSurfaceFrom(bitmap.Width, bitmap.Height, SDL_PIXELFORMAT_RGBA32, bitmap.GetPixels(), bitmap.RowBytes);
        var copy = SDL_DuplicateSurface(shared);
        SDL_DestroySurface(shared);
        return copy;
    }

    /// <summary>Call this after every event that changed the window or the display it is on.</summary>
    public void Measure()
    {
        int width, height, x, y;
        if (SDL_GetWindowSizeInPixels(Handle, &width, &height)) (PixelWidth, PixelHeight) = (width, height);
        if (SDL_GetWindowPixelDensity(Handle) is > 0 and var density) Density = density;
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Handle));
        RefreshSeconds = mode is not null && mode->refresh_rate > 1 ? 1 / mode->refresh_rate : 1.0 / 60;

        var flags = SDL_GetWindowFlags(Handle);
        var maximized = (flags & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0;
        var fullScreen = (flags & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        var box = place.Box;
        // A maximized, full-screen or hidden window keeps the box that it will return to.
        if (!maximized && !fullScreen && Visible && SDL_GetWindowPosition(Handle, &x, &y) && SDL_GetWindowSize(Handle, &width, &height))
            box = SKRectI.Create(x, y, width, height);
        place = new WindowPlace(box, fullScreen ? place.Maximized : maximized, fullScreen);
    }

    public void ToggleFullScreen() => SDL_SetWindowFullscreen(Handle, !place.FullScreen);

    public void Hide()
    {
        Preferences.Set(PlaceKey, place.ToString());
        SDL_HideWindow(Handle);
    }

    public void Dispose()
    {
        picture.Dispose();
        SDL_DestroyWindow(Handle);
    }

    private Picture Open(bool openGl)
    {
        var today = DateTime.UtcNow.Subtract(DateTime.UnixEpoch).Days;
        if (openGl && today - Preferences.GetNumber(RefusedKey, -RefusedDays) >= RefusedDays)
        {
            OpenGlPicture.Prepare();
            Handle = Create(SDL_WindowFlags.SDL_WINDOW_OPENGL);
            var reason = SDL_GetError();
            if (Handle is not null)
            {
                if (OpenGlPicture.TryCreate(Handle, out reason) is { } drawn) return drawn;
                SDL_DestroyWindow(Handle);
            }
            Preferences.Set(RefusedKey, today);
            Log.Info($"No OpenGL, so the processor does the drawing: {reason}");
        }
        // Without this hint, SDL would use OpenGL even to show what the processor has drawn. A Mac can't show it in any other way.
        if (!OperatingSystem.IsMacOS()) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
        Handle = Create(0);
        if (Handle is null) throw new InvalidOperationException("No window can be opened: " + SDL_GetError());
        return new ProcessorPicture(Handle);
    }

    private SDL_Window* Create(SDL_WindowFlags more) => SDL_CreateWindow(
        "Quorvel", place.Box.Width, place.Box.Height,
        SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN | more);

    private static WindowPlace StartPlace(out SKSizeI smallest)
    {
        var areas = new List<SKRectI>();
        using (var displays = SDL_GetDisplays())
            for (var i = 0; i < (displays?.Count ?? 0); i++)
            {
                SDL_Rect area;
                if (SDL_GetDisplayUsableBounds(displays![i], &area)) areas.Add(SKRectI.Create(area.x, area.y, area.w, area.h));
            }
        var scale = Math.Max(1, SDL_GetDisplayContentScale(SDL_GetPrimaryDisplay()));
        smallest = WindowPlace.Smallest(areas, scale);
        return WindowPlace.Parse(Preferences.GetText(PlaceKey), areas)
            ?? WindowPlace.First(areas.Count > 0 ? areas[0] : SKRectI.Create(0, 0, 1920, 1080), scale);
    }
}

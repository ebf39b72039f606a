using Quorvel.Engine;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>The program's one window: its place, its size in pixels and its picture.</summary>
internal sealed unsafe class Window : IDisposable
{
    private const string PlaceKey = "Window";

    private readonly Picture picture;
    private WindowPlace place;
    private OpenGlTrial? openGl;

    /// <param name="openGl">Null if OpenGL shouldn't be tried.</param>
    public Window(OpenGlTrial? openGl)
    {
        place = StartPlace();
        this.openGl = openGl;
        picture = SDL_GetCurrentVideoDriver() == "x11" ? XErrors.Ignore(Open) : Open();
        if (SDL_GetCurrentVideoDriver() == "x11") XClicks.CountOnce();
        SDL_SetWindowPosition(Handle, place.Box.Left, place.Box.Top);
        LimitSize();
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

    /// <summary>How long the display shows each frame. Some remote desktops claim to show only 10 frames a second, but no display shows fewer than 23.</summary>
    public double RefreshSeconds { get; private set; } = 1.0 / 60;

    /// <summary>Whether <see cref="Draw"/> waits until the display can take the next frame.</summary>
    public bool WaitsForDisplay => picture.WaitsForDisplay;

    public bool Visible => (SDL_GetWindowFlags(Handle) & (SDL_WindowFlags.SDL_WINDOW_MINIMIZED | SDL_WindowFlags.SDL_WINDOW_HIDDEN | SDL_WindowFlags.SDL_WINDOW_OCCLUDED)) == 0;

    public bool Minimized => (SDL_GetWindowFlags(Handle) & SDL_WindowFlags.SDL_WINDOW_MINIMIZED) != 0;

    public void Draw(Stage stage)
    {
        picture.Draw(stage);
        openGl?.NoteFrame();
    }

    public void SetIcon(Sprite sprite)
    {
        var small = Draw(sprite, 32);
        var large = Draw(sprite, 128);
        SDL_AddSurfaceAlternateImage(small, large);
        SDL_SetWindowIcon(Handle, small);
        SDL_DestroySurface(large);
        SDL_DestroySurface(small);
    }

    /// <summary>Draws into memory that belongs to SDL, because SDL keeps the larger icon for as long as the window exists.</summary>
    private static SDL_Surface* Draw(Sprite sprite, int size)
    {
        var drawn = SDL_CreateSurface(size, size, SDL_PIXELFORMAT_RGBA32);
        using var surface = SKSurface.Create(new SKImageInfo(size, size, SKColorType.Rgba8888), drawn->pixels, drawn->pitch);
        sprite.Draw(surface.Canvas, new SKRect(0, 0, size, size), SKColors.White);
        return drawn;
    }

    /// <summary>Call this after every event that changed the window or the display it is on.</summary>
    public void Measure()
    {
        int width, height, x, y;
        if (SDL_GetWindowSizeInPixels(Handle, &width, &height)) (PixelWidth, PixelHeight) = (width, height);
        if (SDL_GetWindowPixelDensity(Handle) is > 0 and var density) Density = density;
        var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(Handle));
        RefreshSeconds = mode is not null && mode->refresh_rate > 23 ? 1 / mode->refresh_rate : 1.0 / 60;

        var flags = SDL_GetWindowFlags(Handle);
        var maximized = (flags & SDL_WindowFlags.SDL_WINDOW_MAXIMIZED) != 0;
        var fullScreen = (flags & SDL_WindowFlags.SDL_WINDOW_FULLSCREEN) != 0;
        var box = place.Box;
        // A maximized, full-screen or hidden window keeps the box that it will return to.
        if (!maximized && !fullScreen && Visible && SDL_GetWindowPosition(Handle, &x, &y) && SDL_GetWindowSize(Handle, &width, &height))
        {
            // The display to which it returns may have been unplugged.
            if ((place.Maximized || place.FullScreen) && OnDisplays(place).Box is var reachable && reachable != place.Box) MoveTo(reachable);
            box = SKRectI.Create(x, y, width, height);
        }
        place = new WindowPlace(box, fullScreen ? place.Maximized : maximized, fullScreen);
    }

    /// <summary>
    /// Call this when the window has come to a display with another scale. Windows keeps the window's size in pixels then, which may be larger than the new
    /// display, or too small to read.
    /// </summary>
    public void FitDisplay()
    {
        LimitSize();
        var display = SDL_GetDisplayForWindow(Handle);
        var area = Area(display);
        if (!area.IsEmpty && (place.Box.Width > area.Width || place.Box.Height > area.Height)) MoveTo(WindowPlace.First(area, Scale(display)).Box);
    }

    private void LimitSize()
    {
        var smallest = WindowPlace.Smallest(Displays(), Scale(SDL_GetDisplayForWindow(Handle)));
        SDL_SetWindowMinimumSize(Handle, smallest.Width, smallest.Height);
    }

    private void MoveTo(SKRectI box)
    {
        SDL_SetWindowSize(Handle, box.Width, box.Height);
        SDL_SetWindowPosition(Handle, box.Left, box.Top);
    }

    public void ToggleFullScreen() => SDL_SetWindowFullscreen(Handle, !place.FullScreen);

    public void Hide()
    {
        Preferences.Set(PlaceKey, place.ToString());
        openGl?.Succeed();
        SDL_HideWindow(Handle);
    }

    public void Dispose()
    {
        picture.Dispose();
        SDL_DestroyWindow(Handle);
    }

    private Picture Open()
    {
        if (openGl is not null)
        {
            openGl.Begin();
            OpenGlPicture.Prepare();
            Handle = Create(SDL_WindowFlags.SDL_WINDOW_OPENGL);
            var (reason, slow) = (SDL_GetError(), false);
            if (Handle is not null)
            {
                if (OpenGlPicture.TryCreate(Handle, out reason, out slow) is { } drawn) return drawn;
                SDL_DestroyWindow(Handle);
            }
            openGl.Fail(slow);
            openGl = null;
            Log.Info($"No OpenGL, so the processor does the drawing: {reason}");
            if (SDL_GetCurrentVideoDriver() == "wayland")
            {
                SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
                FindDisplay(forOpenGl: false);
                place = StartPlace();
            }
        }
        // Without this hint, SDL would use OpenGL even to show what the processor has drawn. On a Mac and under Wayland, there is no other way.
        if (!OperatingSystem.IsMacOS()) SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0"u8);
        Handle = Create(0);
        if (Handle is null) throw new InvalidOperationException("No window can be opened: " + SDL_GetError());
        // Under Wayland, this opens the window anew. If the window were already maximized, only a part of the picture would be shown.
        SDL_GetWindowSurface(Handle);
        return new ProcessorPicture(Handle);
    }

    /// <summary>Connects the program with the system's display. This must be done before a window is made.</summary>
    public static void FindDisplay(bool forOpenGl)
    {
        // Under Wayland, SDL needs OpenGL even to show what the processor has drawn, and takes five times as much processor time as under X11.
        if (!forOpenGl && OperatingSystem.IsLinux()) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11,wayland,kmsdrm"u8);
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO)) throw new InvalidOperationException($"No display can be used: {SDL_GetError()}");
    }

    private SDL_Window* Create(SDL_WindowFlags more) => SDL_CreateWindow(
        "Quorvel", place.Box.Width, place.Box.Height,
        SDL_WindowFlags.SDL_WINDOW_RESIZABLE | SDL_WindowFlags.SDL_WINDOW_HIGH_PIXEL_DENSITY | SDL_WindowFlags.SDL_WINDOW_HIDDEN | more);

    private static float Scale(SDL_DisplayID display) => Math.Max(1, SDL_GetDisplayContentScale(display));

    /// <summary>The part of a display that the system leaves to windows. Empty if there is none, as on a display that is switched off.</summary>
    private static SKRectI Area(SDL_DisplayID display)
    {
        SDL_Rect area;
        return SDL_GetDisplayUsableBounds(display, &area) ? SKRectI.Create(area.x, area.y, area.w, area.h) : SKRectI.Empty;
    }

    private static List<SKRectI> Displays()
    {
        var areas = new List<SKRectI>();
        using var displays = SDL_GetDisplays();
        for (var i = 0; i < (displays?.Count ?? 0); i++)
            if (Area(displays![i]) is { IsEmpty: false } area) areas.Add(area);
        return areas.Count > 0 ? areas : [SKRectI.Create(0, 0, 1920, 1080)];
    }

    private static WindowPlace StartPlace() => OnDisplays(WindowPlace.Parse(Preferences.GetText(PlaceKey)));

    private static WindowPlace OnDisplays(WindowPlace wanted) => wanted.On(Displays(), Scale(SDL_GetPrimaryDisplay()));
}

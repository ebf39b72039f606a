using System.Runtime.InteropServices;
using Quorvel.Engine;
using SDL;
using SkiaSharp;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>The window's content, drawn by the graphics card.</summary>
public sealed unsafe class OpenGlPicture : Picture
{
    private const uint Rgba8 = 0x8058;
    private const uint RendererName = 0x1F01, VersionNumber = 0x1F02;

    /// <summary>
    /// The game is faster without these. Most of them run on the processor themselves. With OpenGL 2, Skia tries in each frame to draw the roads of the
    /// battle map, which takes 100 ms and fails.
    /// </summary>
    private static readonly string[] SlowRenderers = ["OpenGL 1.", "OpenGL 2.", "llvmpipe", "softpipe", "swrast", "SwiftShader", "GDI Generic", "Microsoft Basic Render"];

    private readonly SDL_Window* window;
    private readonly SDL_GLContextState* context;
    private readonly GRContext skia;
    private readonly SleepWatch sleep = new(TimeProvider.System);
    private GRBackendRenderTarget? target;
    private SKSurface? surface;
    private bool waits;

    private OpenGlPicture(SDL_Window* window, SDL_GLContextState* context, GRContext skia)
    {
        this.window = window;
        this.context = context;
        this.skia = skia;
    }

    public override bool WaitsForDisplay => waits;

    /// <summary>Must be called before the window is made.</summary>
    public static void Prepare()
    {
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DOUBLEBUFFER, 1);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_DEPTH_SIZE, 0);
        SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_STENCIL_SIZE, 8);
        // Otherwise, a Mac gives only OpenGL 2. Other systems give the newest that they have.
        if (OperatingSystem.IsMacOS()) SDL_GL_SetAttribute(SDL_GLAttr.SDL_GL_CONTEXT_PROFILE_MASK, (int)SDL_GLProfile.SDL_GL_CONTEXT_PROFILE_CORE);
    }

    /// <summary>Returns null and the reason if OpenGL can't be used, or if the processor draws faster without it.</summary>
    public static OpenGlPicture? TryCreate(SDL_Window* window, out string reason, out bool slow)
    {
        slow = false;
        var context = SDL_GL_CreateContext(window);
        if (context is null)
        {
            reason = SDL_GetError() ?? "";
            return null;
        }
        var renderer = $"OpenGL {Text(VersionNumber)} by {Text(RendererName)}";
        slow = IsSlow(renderer);
        // SkiaSharp itself finds OpenGL's functions only under X11, on Windows and on macOS, but not under Wayland.
        using var functions = GRGlInterface.Create() ?? GRGlInterface.Create(static name => SDL_GL_GetProcAddress(name));
        if (functions is not null && !slow && GRContext.CreateGl(functions) is { } skia)
        {
            reason = "";
            return new OpenGlPicture(window, context, skia) { waits = SDL_GL_SetSwapInterval(1) };
        }
        reason = $"{renderer} {(functions is not null && slow ? "is too slow" : "can't be used")}";
        SDL_GL_DestroyContext(context);
        return null;
    }

    public static bool IsSlow(string renderer) => Array.Exists(SlowRenderers, slow => renderer.Contains(slow, StringComparison.OrdinalIgnoreCase));

    public override void Draw(Stage stage)
    {
        var (width, height) = (stage.View.PixelWidth, stage.View.PixelHeight);
        if (surface is null || target!.Width != width || target.Height != height)
        {
            DropSurface();
            target = new GRBackendRenderTarget(width, height, 0, 8, new GRGlFramebufferInfo(0, Rgba8));
            surface = SKSurface.Create(skia, target, GRSurfaceOrigin.BottomLeft, SKColorType.Rgba8888)
                ?? throw new InvalidOperationException("The window's surface can't be drawn on");
        }
        // Some drivers for Linux lose all pictures while the computer sleeps. After this, Skia gives them to the graphics card again.
        if (sleep.HasSlept()) skia.PurgeResources();
        // The graphics card draws into several buffers in turn, so each frame has to be drawn completely.
        surface.Canvas.Clear(SKColors.Black);
        stage.Draw(surface.Canvas);
        skia.Flush();
        // Otherwise, the card's memory would also keep up to 256 MB of pictures that have been replaced, for instance after a change of the window's size.
        skia.PurgeUnusedResources(10_000);
        SDL_GL_SwapWindow(window);
    }

    public override void Dispose()
    {
        DropSurface();
        skia.Dispose();
        SDL_GL_DestroyContext(context);
    }

    private void DropSurface()
    {
        surface?.Dispose();
        target?.Dispose();
    }

    private static string Text(uint name)
    {
        var getString = (delegate* unmanaged[Stdcall]<uint, byte*>)SDL_GL_GetProcAddress("glGetString");
        return (getString is null ? null : Marshal.PtrToStringUTF8((nint)getString(name))) ?? "unknown";
    }
}

using System.Diagnostics;
using System.Runtime.CompilerServices;
using Quorvel.Client;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>One run of the program, from the opened window to the saved data.</summary>
internal static class Game
{
    /// <summary>The sprite of the game's crest, which is also the window's icon.</summary>
    private const string Crest = "crest";

    private static readonly TimeSpan FirstScreenLimit = TimeSpan.FromSeconds(30), EndLimit = TimeSpan.FromSeconds(3), SaveLimit = TimeSpan.FromSeconds(10);

    /// <summary>Runs the game until the player quits, and returns the program's exit code.</summary>
    public static int Run(Options options)
    {
        // Until the log file is open, lines for the log are dropped. Otherwise, some of them would appear in the terminal twice.
        Log.Sink = static (_, _) => { };
        AppDomain.CurrentDomain.UnhandledException += (_, thrown) => StartFault.Tell((Exception)thrown.ExceptionObject, options["language"]);
        try
        {
            return Start(options);
        }
        catch (Exception failure)
        {
            StartFault.Tell(failure, options["language"]);
            return options.Fault is null ? 1 : 2;
        }
    }

    private static int Start(Options options)
    {
        NativeMemory.Share();
        // If one of the options is wrong, the folder that they name may be wrong, too, so the usual folder is used.
        var folder = DataFolder.Find(options.Fault is null ? options["data"] : null);
        var fault = options.Fault is null ? null : new StartFault("WrongOption", options.Fault);
        FileStream? claimed = null;
        try
        {
            Directory.CreateDirectory(folder);
            // If a player closes the game and reopens it at once, the old run may still be ending.
            var patience = Stopwatch.StartNew();
            while ((claimed = DataFolder.Claim(folder)) is null && patience.Elapsed < EndLimit) Thread.Sleep(50);
            if (claimed is null) fault ??= new StartFault("AlreadyRunning", folder);
            else
            {
                LogFile.Open(folder);
                Preferences.Open(folder);
                DataFolder.ExpectRoom(folder);
            }
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            fault ??= new StartFault("FolderClosed", folder, failure);
        }
        using var claim = claimed;
        if (fault is not null) throw fault;
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1"u8);
        SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0"u8);
        // A pen works as a mouse. Otherwise it would be reported as a mouse and as a finger at once, and the two would pinch.
        SDL_SetHint(SDL_HINT_PEN_TOUCH_EVENTS, "0"u8);
        // While Num Lock is off, the keys of the number pad move the caret.
        SDL_SetHint(SDL_HINT_KEYCODE_OPTIONS, "hide_numpad,french_numbers,latin_letters"u8);
        SDL_SetHint(SDL_HINT_IME_IMPLEMENTED_UI, "composition"u8);
        SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1"u8);
        var trial = new OpenGlTrial(claim!, TimeProvider.System);
        var openGl = trial.IsDue && !options.Has("no-opengl") ? trial : null;
        SDL_SetAppMetadata("Quorvel", Options.Version, "quorvel");
        Window.FindDisplay(openGl is not null);
        try
        {
            return Play(options, folder, openGl);
        }
        finally
        {
            // SDL_Quit would also wait for the sound device, which may never answer.
            SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        }
    }

    private static int Play(Options options, string folder, OpenGlTrial? openGl)
    {
        // Declared first, so that this is disposed of last, after the server has closed its files. When Windows shuts down, it may end the program
        // as soon as this has been disposed of.
        using var signals = new EndSignals(AskToQuit);
        // Registers the game's pictures and screens with the engine. In a program compiled ahead of time, that would otherwise happen too late.
        RuntimeHelpers.RunModuleConstructor(typeof(GameScene).Module.ModuleHandle);
        using var server = options.Has("server") ? null : new LocalServer(folder, options.Ahead);
        // Under X11, hiding or closing the window may never end if the input method hangs, and crashes the game if the input method has just ended. Without this,
        // a game that hangs would stay behind unseen, and the player couldn't start it again.
        var code = 1;
        using var stuck = new Timer(_ => Environment.Exit(code));
        var stage = new Stage();
        // The screens' files, the theme and the icons' outlines are read while the system opens the window.
        stage.Screens.Prepare();
        var look = Task.WhenAll(Task.Run(() => stage.Theme), Task.Run(() => Glyphs.Find("Crown")));
        using var window = new Window(openGl);
        var platform = new DesktopPlatform(options, folder, stage, window, server);
        stage.Platform = platform;
        look.Wait();
        stage.View.Resize(window.PixelWidth, window.PixelHeight);
        stage.Sound.Heard = true;
        using var loop = new Loop(stage, window, platform);

        GameScene.Prepare(stage);
        var crest = ShowCrest(stage);
        loop.Step();
        window.SetIcon(stage.Sprites.Get(Crest));
        var load = GameScene.Open(stage);
        while (!load.Finished && !platform.QuitAsked) loop.Turn();
        crest.Destroy();
        // Whatever takes a while and can wait is done after the screens have been built.
        using var speaker = new Speaker(stage.Sound);
        stage.Sound.Prepare();
        stage.Sprites.Improved = () => stage.Post(stage.Sprites.ShowImproved);
        if (load.Failure is not null) throw new InvalidOperationException("The game's screens can't be built", load.Failure);
        var result = options.Has("quit-after-first-screen") ? WaitForScreen(stage, loop, platform) : 0;
        for (var rest = new Rest(stage, loop, speaker); !platform.QuitAsked; loop.Turn()) rest.TakeIfDue();

        stage.Sound.Paused = true;
        var saved = stage.Finish(SaveLimit, left =>
        {
            stuck.Change(left + EndLimit, Timeout.InfiniteTimeSpan);
            window.Hide();
        });
        if (!saved) Terminal.Error("Not everything was saved in time");
        if (!signals.HaveCome && stage.Top.Child("Root")?.Get<DataEngine>()?.d is { isUnsaved: true } city)
        {
            // From now on, a signal ends the program at once. Otherwise, the open message would keep the system from shutting down.
            signals.Dispose();
            city.saveAtEnd(() =>
            {
                stuck.Change(Timeout.Infinite, Timeout.Infinite);
                var again = StartFault.OfferToSaveAgain(folder, options["language"]);
                stuck.Change(SaveLimit, Timeout.InfiniteTimeSpan);
                return again;
            });
        }
        Preferences.Save();
        // From now on, nothing can be lost. A slow computer may need longer than the limit to close the sound and the window.
        return code = result;
    }

    /// <summary>Ends the game just as closing the window does. Can be called from any thread.</summary>
    private static unsafe void AskToQuit()
    {
        var quit = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT };
        SDL_PushEvent(&quit);
    }

    /// <summary>Shows the game's crest, so that the player has something to look at while the screens are being built.</summary>
    private static SceneObject ShowCrest(Stage stage)
    {
        var sheet = new SceneObject(stage, Crest);
        sheet.Add(new Layer { Order = -1 });
        var picture = new SceneObject(stage, Crest, sheet);
        picture.PlaceBox(416, 256, 128, 128, Anchor.Center);
        picture.Add(new Image { SpriteName = Crest });
        // A new object is drawn only after the stage has advanced by a frame.
        stage.Advance(Clock.FrameLength);
        return sheet;
    }

    private static int WaitForScreen(Stage stage, Loop loop, DesktopPlatform platform)
    {
        var since = Stopwatch.StartNew();
        while (!Shown() && !platform.QuitAsked && since.Elapsed < FirstScreenLimit) loop.Turn();
        var shown = Shown();
        platform.Quit();
        if (shown) Terminal.Info($"The first screen was shown after {(DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds:0.00} s");
        else Terminal.Error("The first screen was not shown");
        return shown ? 0 : 1;

        bool Shown() => !stage.NeedsDrawing && stage.Screens.All.Values.Any(static screen => screen.ActiveInScene);
    }
}

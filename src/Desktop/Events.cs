/*
 * Turns SDL events into calls on the stage's pointer, keyboard and focus, on the window, or on the
 * platform's quit flag. Take holds the stage's gate throughout, so the private methods that it
 * calls run under that lock too. Point converts the mouse's places to the stage's coordinates,
 * Touch those of fingers. The array of fingers ties SDL's ids to small numbers until Lift frees
 * the slot.
 */
using System.Numerics;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>Passes the system's events on to the stage and the window.</summary>
internal sealed class Events(Stage stage, Window window, DesktopPlatform platform)
{
    /// <summary>
    /// A slot's index plus 1 is the finger's number. A free slot holds the default id.
    /// </summary>
    private readonly SDL_FingerID[] fingers = new SDL_FingerID[10];

    public unsafe void Take(in SDL_Event e)
    {
        using var held = stage.Gate.EnterScope();
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                platform.Quit();
                break;

            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                stage.Pointer.Move(Point(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.Button == SDLButton.SDL_BUTTON_LEFT:
                stage.Pointer.Press(Point(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.Button == SDLButton.SDL_BUTTON_LEFT:
                stage.Pointer.Release(Point(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                stage.Pointer.Scroll(Point(e.wheel.mouse_x, e.wheel.mouse_y), new Vector2(e.wheel.x, e.wheel.y));
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MOUSE_LEAVE:
                stage.Pointer.Leave();
                break;
            case SDL_EventType.SDL_EVENT_PINCH_UPDATE:
                // The place of a pinch is taken from the mouse, in the window's coordinates.
                float x, y;
                SDL_GetMouseState(&x, &y);
                stage.Pointer.Pinch(Point(x, y), e.pinch.scale);
                break;

            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                stage.Pointer.Press(Touch(e.tfinger), Finger(e.tfinger.fingerID));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                stage.Pointer.Move(Touch(e.tfinger), Finger(e.tfinger.fingerID));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                // The release has to come before Lift. Once the slot is free, Finger would treat
                // the id as a new finger and might give it another number.
                stage.Pointer.Release(Touch(e.tfinger), Finger(e.tfinger.fingerID));
                Lift(e.tfinger.fingerID);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                stage.Pointer.Cancel();
                Lift(e.tfinger.fingerID);
                break;

            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                KeyDown(e.key);
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                stage.Keyboard.KeyUp(Keys.From(e.key.key));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                stage.Keyboard.Type(e.text.GetText() ?? "");
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                // A negative length counts as 0: start 2 and length 3 put the caret at 5, start 2
                // and length -1 at 2.
                Compose(e.edit.GetText() ?? "", e.edit.start + Math.Max(0, e.edit.length));
                break;

            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                stage.Focus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                stage.Focus(false);
                break;
            // Closing, focus and the leaving mouse also lie within this range, but the cases above
            // have taken them already.
            case >= SDL_EventType.SDL_EVENT_WINDOW_FIRST and <= SDL_EventType.SDL_EVENT_WINDOW_LAST:
                window.Measure();
                if (e.Type == SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED) window.FitDisplay();
                stage.View.Resize(window.PixelWidth, window.PixelHeight);
                stage.Invalidate();
                stage.Sound.Away = window.Minimized;
                break;
        }
    }

    private void KeyDown(in SDL_KeyboardEvent key)
    {
        // Alt+Enter and F11 switch to full screen and back, and the stage's keyboard doesn't get
        // the press. Repeats of a held key are ignored, or the window would keep switching.
        var enter = key.key is SDL_Keycode.SDLK_RETURN && (key.mod & SDL_Keymod.SDL_KMOD_ALT) != 0;
        if (key.key != SDL_Keycode.SDLK_F11 && !enter) stage.Keyboard.KeyDown(Keys.From(key.key));
        else if (!key.repeat) window.ToggleFullScreen();
    }

    /// <summary>
    /// Shows a text that an input method is still composing. The system counts the caret's place in characters, the game in UTF-16 units.
    /// </summary>
    private void Compose(string text, int caret)
    {
        // For a letter, an emoji made of a surrogate pair and another letter, caret 2 moves this
        // to 1 and then to 3. A caret beyond the text stops at its end.
        var at = 0;
        for (; caret > 0 && at < text.Length; caret--) at += char.IsSurrogatePair(text, at) ? 2 : 1;
        stage.Keyboard.Compose(text, at);
    }

    private Vector2 Point(float x, float y) => stage.View.FromPixel(x * window.Density, y * window.Density);

    /// <summary>
    /// SDL gives a finger's place as a fraction of the window, so 0.5 in a window 1920 pixels wide
    /// is pixel 960.
    /// </summary>
    private Vector2 Touch(in SDL_TouchFingerEvent touch) => stage.View.FromPixel(touch.x * window.PixelWidth, touch.y * window.PixelHeight);

    /// <summary>The number of a finger, counted from 1. A finger keeps its number for as long as it stays down. The mouse has the number 0.</summary>
    private int Finger(SDL_FingerID id)
    {
        var at = Array.IndexOf(fingers, id);
        // A new finger takes the first free slot. If all ten are taken, it replaces the first one
        // and gets the number 1.
        if (at < 0) at = Math.Max(0, Array.IndexOf(fingers, default));
        fingers[at] = id;
        return at + 1;
    }

    private void Lift(SDL_FingerID id)
    {
        var at = Array.IndexOf(fingers, id);
        if (at >= 0) fingers[at] = default;
    }
}

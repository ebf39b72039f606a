using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>Plays the mixer's sound on the system's sound device.</summary>
internal sealed unsafe class Speaker : IDisposable
{
    private const int Block = 1024;

    /// <summary>Half a second of sound, in bytes.</summary>
    private const int Ahead = Mixer.Rate * sizeof(float);

    private static readonly TimeSpan Pause = TimeSpan.FromSeconds(10), CloseLimit = TimeSpan.FromSeconds(1);

    private readonly Mixer mixer;
    private readonly float[] block = GC.AllocateArray<float>(Block * 2, pinned: true);
    private readonly GCHandle self;
    private SDL_AudioStream* stream;
    private bool silent;
    private string? fault;
    private long looked = Stopwatch.GetTimestamp();
    private Task search = Task.CompletedTask;

    public Speaker(Sound sound)
    {
        mixer = sound.Mixer;
        self = GCHandle.Alloc(this);
        if (OperatingSystem.IsLinux()) KeepQuiet();
        Start();
        if (silent) Terminal.Info($"No sound device, the game is silent: {fault}");
    }

    public void Dispose()
    {
        // While the system has suspended the device, or its sound server hangs, closing the device never ends.
        if (search.IsCompleted && (stream is null || Task.Run(() => SDL_DestroyAudioStream(stream)).Wait(CloseLimit))) self.Free();
    }

    /// <summary>
    /// Looks for a sound device if there was none, or if the system's sound server has ended since. That takes a moment, so call this while nothing moves.
    /// </summary>
    public void FindDevice()
    {
        if (!search.IsCompleted || Stopwatch.GetElapsedTime(looked) < Pause) return;
        looked = Stopwatch.GetTimestamp();
        if (!silent && IsAlive()) return;
        // A sound server that hangs never answers.
        search = Task.Run(() =>
        {
            Stop();
            Start();
        });
    }

    /// <summary>Whether the device in use is still among those that answer.</summary>
    private bool IsAlive()
    {
        var name = SDL_GetAudioDeviceName(SDL_GetAudioStreamDevice(stream));
        using var devices = SDL_GetAudioPlaybackDevices();
        for (var i = 0; i < devices?.Count; i++)
            if (SDL_GetAudioDeviceName(devices[i]) == name) return true;
        return false;
    }

    private void Start()
    {
        silent = !Open();
        if (!silent) return;
        fault = SDL_GetError();
        Stop();
        // Without a device, sounds must still pass. Otherwise, all that have piled up would be heard as soon as there is one.
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        Open();
        SDL_ResetHint(SDL_HINT_AUDIO_DRIVER);
    }

    private bool Open()
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.Rate };
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fetch, GCHandle.ToIntPtr(self));
        return stream is not null && SDL_ResumeAudioStreamDevice(stream);
    }

    private void Stop()
    {
        if (stream is not null) SDL_DestroyAudioStream(stream);
        stream = null;
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    /// <summary>
    /// Runs work that halts all threads. The device gets enough sound beforehand to go on playing, and doesn't ask for more until the work is done.
    /// </summary>
    public void PlayAlone(Action work)
    {
        if (!search.IsCompleted)
        {
            work();
            return;
        }
        if (stream is not null)
        {
            SDL_SetAudioStreamGetCallback(stream, null, 0);
            // While the system has suspended the device, the last half second hasn't been played yet.
            Put(stream, Ahead - SDL_GetAudioStreamQueued(stream));
        }
        work();
        if (stream is not null) SDL_SetAudioStreamGetCallback(stream, &Fetch, GCHandle.ToIntPtr(self));
    }

    /// <summary>Without a sound card or a sound server, the system's sound libraries would write a dozen lines to the console.</summary>
    private static void KeepQuiet()
    {
        SDL_setenv_unsafe("PIPEWIRE_DEBUG"u8, "0"u8, 0);
        if (NativeLibrary.TryLoad("libasound.so.2", out var alsa) && NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var set))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)set)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fetch(nint data, SDL_AudioStream* stream, int bytesNeeded, int bytesInAll) =>
        ((Speaker)GCHandle.FromIntPtr(data).Target!).Put(stream, bytesNeeded);

    private void Put(SDL_AudioStream* to, int bytes)
    {
        for (var left = bytes / sizeof(float); left > 0; left -= block.Length)
        {
            var part = block.AsSpan(0, Math.Min(left + (left & 1), block.Length));
            mixer.Mix(part);
            fixed (float* samples = part) SDL_PutAudioStreamData(to, (nint)samples, part.Length * sizeof(float));
        }
    }
}

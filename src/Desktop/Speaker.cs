using System.Diagnostics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Quorvel.Engine;
using SDL;
using static SDL.SDL3;

namespace Quorvel.Desktop;

/// <summary>
/// Plays the mixer's sound on the system's sound device. If the device has halted, or the system's sound server hangs, opening and closing the device
/// never ends. That is why a thread of its own does both.
/// </summary>
public sealed unsafe class Speaker : IDisposable
{
    private const int Block = 1024;

    /// <summary>Half a second of sound, in bytes.</summary>
    private const int Ahead = Mixer.Rate * sizeof(float);

    private static readonly TimeSpan Second = TimeSpan.FromSeconds(1), Pause = TimeSpan.FromSeconds(5);

    private readonly Mixer mixer;
    private readonly float[] block = GC.AllocateArray<float>(Block * 2, pinned: true);
    private readonly GCHandle self;
    private readonly Thread player;
    private readonly Timer clock;
    private readonly ManualResetEventSlim ended = new();
    private readonly Lock gate = new();
    private SDL_AudioStream* stream;
    private long asked;

    public Speaker(Sound sound)
    {
        mixer = sound.Mixer;
        self = GCHandle.Alloc(this);
        if (OperatingSystem.IsLinux()) KeepQuiet();
        clock = new Timer(_ => PassUnheard(), null, Second, Second);
        player = new Thread(Play) { IsBackground = true };
        player.Start();
    }

    /// <summary>Held while SDL looks for devices or forgets them. It would crash if another thread fetched events at the same moment.</summary>
    public static Lock Search { get; } = new();

    public void Dispose()
    {
        clock.Dispose();
        ended.Set();
        player.Join(Second);
    }

    /// <summary>
    /// Runs work that halts all threads. The device gets enough sound beforehand to go on playing, and doesn't ask for more until the work is done.
    /// </summary>
    public void PlayAlone(Action work)
    {
        lock (gate)
        {
            if (stream is not null)
            {
                SDL_SetAudioStreamGetCallback(stream, null, 0);
                // A device that has halted still has the sound from the last time.
                Put(stream, Ahead - SDL_GetAudioStreamQueued(stream));
            }
            work();
            if (stream is not null) SDL_SetAudioStreamGetCallback(stream, &Fetch, GCHandle.ToIntPtr(self));
        }
    }

    /// <summary>Whether a device is playing. It then asks for more sound several times a second.</summary>
    private bool IsHeard => Stopwatch.GetElapsedTime(Volatile.Read(ref asked)) < 3 * Second;

    /// <summary>Lets sounds pass that no device plays. Otherwise, they would all be heard at once as soon as one does.</summary>
    private void PassUnheard()
    {
        if (!IsHeard) mixer.Pass(Mixer.Rate);
    }

    private void Play()
    {
        for (var silent = false; !ended.IsSet; Close())
        {
            var found = Open();
            if (!found && !silent) Terminal.Info($"No sound device, the game is silent: {SDL_GetError()}");
            silent = !found;
            WaitWhilePlaying();
        }
        self.Free();
    }

    /// <summary>
    /// Waits until it is time to open a device again. SDL changes to another device by itself, but loses a sound server that restarts. With PipeWire, the
    /// device then stops asking for sound. With PulseAudio, it goes on asking, but is no longer listed.
    /// </summary>
    private void WaitWhilePlaying()
    {
        HashSet<SDL_AudioDeviceID> before, now = Devices();
        do
        {
            if (ended.Wait(Pause)) return;
            (before, now) = (now, Devices());
        }
        while (IsHeard && before.IsSubsetOf(now));
    }

    private bool Open()
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.Rate };
        lock (Search)
            if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return false;
        var opened = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fetch, GCHandle.ToIntPtr(self));
        lock (gate) stream = opened;
        return opened is not null && SDL_ResumeAudioStreamDevice(opened);
    }

    private void Close()
    {
        var opened = stream;
        lock (gate) stream = null;
        SDL_DestroyAudioStream(opened);
        lock (Search) SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
    }

    private static HashSet<SDL_AudioDeviceID> Devices()
    {
        using var all = SDL_GetAudioPlaybackDevices();
        var devices = new HashSet<SDL_AudioDeviceID>();
        for (var i = 0; i < all?.Count; i++) devices.Add(all[i]);
        return devices;
    }

    /// <summary>
    /// Without a sound card or a sound server, the system's sound libraries would write a dozen lines to the console each time the game looks for a device.
    /// This also keeps ALSA's library loaded. Otherwise, it would be loaded again each time, and leave 150 KB behind.
    /// </summary>
    private static void KeepQuiet()
    {
        SDL_setenv_unsafe("PIPEWIRE_DEBUG"u8, "0"u8, 0);
        if (NativeLibrary.TryLoad("libasound.so.2", out var alsa) && NativeLibrary.TryGetExport(alsa, "snd_lib_error_set_handler", out var set))
            ((delegate* unmanaged[Cdecl]<delegate* unmanaged[Cdecl]<byte*, int, byte*, int, byte*, void>, int>)set)(&Ignore);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Ignore(byte* file, int line, byte* function, int error, byte* format) { }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fetch(nint data, SDL_AudioStream* stream, int bytesNeeded, int bytesInAll)
    {
        var speaker = (Speaker)GCHandle.FromIntPtr(data).Target!;
        Volatile.Write(ref speaker.asked, Stopwatch.GetTimestamp());
        speaker.Put(stream, bytesNeeded);
    }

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

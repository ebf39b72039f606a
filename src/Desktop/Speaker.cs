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

    private readonly Mixer mixer;
    private readonly float[] block = GC.AllocateArray<float>(Block * 2, pinned: true);
    private readonly GCHandle self;
    private readonly SDL_AudioStream* stream;

    public Speaker(Sound sound)
    {
        mixer = sound.Mixer;
        self = GCHandle.Alloc(this);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.Rate };
        if (OperatingSystem.IsLinux()) KeepAlsaQuiet();
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO))
            stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fetch, GCHandle.ToIntPtr(self));
        if (stream is not null && SDL_ResumeAudioStreamDevice(stream)) return;
        sound.Heard = false;
        Terminal.Info($"No sound device, the game is silent: {SDL_GetError()}");
    }

    public void Dispose()
    {
        if (stream is not null) SDL_DestroyAudioStream(stream);
        self.Free();
    }

    /// <summary>
    /// Runs work that halts all threads. The device gets enough sound beforehand to go on playing, and doesn't ask for more until the work is done.
    /// </summary>
    public void PlayAlone(Action work)
    {
        if (stream is not null)
        {
            SDL_SetAudioStreamGetCallback(stream, null, 0);
            Put(stream, Ahead);
        }
        work();
        if (stream is not null) SDL_SetAudioStreamGetCallback(stream, &Fetch, GCHandle.ToIntPtr(self));
    }

    /// <summary>Without a sound card, the system's sound library would write a dozen lines to the console.</summary>
    private static void KeepAlsaQuiet()
    {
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

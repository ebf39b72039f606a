/*
 * Checks the game's audio by recording the name of each clip that the stage's sound starts. One
 * test runs the client's clock to follow the music, and the other calls the effects directly.
 */
using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class CtlAudioTests
{
    [Fact]
    public void One_piece_of_music_follows_another_until_the_music_is_muted()
    {
        using var client = new TestClient();
        var started = new List<string>();
        client.Stage.Sound.Started += clip => started.Add(clip.Name);
        var audio = client.UI.ctlAudio;
        Assert.Equal(["Audio/dawn", "Audio/market", "Audio/ramparts"], audio.musicClips.Select(clip => clip.Name).Order());
        Assert.All(audio.musicClips, clip => Assert.InRange(clip.Length, 60, 150));

        // Three starts show that a new piece begins without any further call.
        client.Until(() => started.Count == 3, 500);
        audio.muteMusic();
        client.Until(() => !audio.musicPlaying, 200);
        // Gives a fourth piece time to start, which it must not do while muted.
        client.Advance(1);
        Assert.Equal(3, started.Count);
        audio.unmuteMusic();
        client.Advance(0.1);
        Assert.Equal(4, started.Count);
    }

    [Fact]
    public void Each_effect_plays_a_sound_of_its_own()
    {
        using var client = new TestClient();
        var started = new List<string>();
        client.Stage.Sound.Started += clip => started.Add(clip.Name);
        var audio = client.UI.ctlAudio;
        foreach (var play in new Action[] { audio.click, audio.chestOpen, audio.councilOpen, audio.battleChoiceUI, audio.selGate, audio.selFortress, audio.selDrum, audio.selCheer, audio.selBarrack }) play();
        // Nine effects are called, so two that shared a clip would give fewer names. An effect
        // added above changes this number too.
        Assert.Equal(9, started.Distinct().Count());
    }
}

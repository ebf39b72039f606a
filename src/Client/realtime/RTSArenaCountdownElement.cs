using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An arena that is about to begin. At the end of the countdown, the list of arenas is requested again.</summary>
public class RTSArenaCountdownElement : GameBehaviour
{
    /// <summary>Milliseconds between two requests for the list. A single one may not be enough, because the server's clock may be a little behind.</summary>
    private const long Again = 2_000;

    /// <summary>"World" for the world's arena, anything else for the arena of the player's nation. Null if this row isn't needed.</summary>
    public string arenaKey;
    public long startUntil;

    [Scene("worldName")] public Text worldNameText;
    [Scene("waitCountdown")] public Text waitCountdownText;
    [Scene] public Image worldIcon;

    public virtual void updateUI()
    {
        Object.Active = !string.IsNullOrEmpty(arenaKey);
        if (!Object.Active) return;
        var isWorld = arenaKey == "World";
        var arena = XSONObject.obj.With(("arenaType", isWorld ? "World" : "Nation"), ("nationAB", i.getPlayerNation()));
        (worldNameText.Value, worldNameText.Instead) = (u.getArenaName(arena), u.getArenaTitle(arena));
        worldIcon.Sprite = u.getSprite(isWorld ? "WorldRTS" : i.getPlayerNation());
    }

    public override void OnFrame()
    {
        var left = startUntil - i.d.serverTime;
        u.showCountdown(waitCountdownText, Math.Max(0, left));
        if (left <= 0) i.renewArenas(Again);
    }
}

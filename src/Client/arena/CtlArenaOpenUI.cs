using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way into the arena, closed below a palace level.</summary>
public class CtlArenaOpenUI : GameBehaviour, IPointerDown
{
    /// <summary>What it opens.</summary>
    public SceneObject targetUI;

    [Scene("arenaLockCover")] public SceneObject lockCover;
    [Scene("arenaLockHint")] public Text lockHintText;

    public bool unlocked;

    public override void OnEnabled()
    {
        var needed = i.d.db.Int("gameSettings", "pvpControl", "arenaUnlockPalaceLv");
        lockHintText.Value = i.lng.getText("Palace") + " Lv. " + needed;
        unlocked = i.d.db.Int("buildings", "palaceLv") >= needed;
        lockCover.Active = !unlocked;
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (unlocked) u.setPopupUI(targetUI, "");
    }
}

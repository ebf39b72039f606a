using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The way to a kind of battle that a palace level opens.</summary>
public abstract class LockedTile : LiveView, IPointerDown
{
    [Scene] public SceneObject lockCover;
    [Scene("lockHint")] public Text lockHintText;

    public bool unlocked;

    /// <summary>Names the level among the settings.</summary>
    protected abstract string neededLevel { get; }

    public override void OnEnabled()
    {
        lockHintText.Value = i.lng.getText("Palace") + " Lv. " + i.d.db.Int("gameSettings", "pvpControl", neededLevel);
        base.OnEnabled();
    }

    public override void updateUI()
    {
        unlocked = i.isUnlocked(neededLevel);
        lockCover.Active = !unlocked;
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        if (unlocked) open();
    }

    protected abstract void open();
}

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A tile that opens a kind of battle. It is locked until the palace reaches the needed level.</summary>
public abstract class LockedTile : LiveView, IPointerDown
{
    [Scene] public SceneObject lockCover;
    [Scene("lockHint")] public Text lockHintText;

    public bool unlocked;

    /// <summary>The name of the setting that holds the needed palace level.</summary>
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

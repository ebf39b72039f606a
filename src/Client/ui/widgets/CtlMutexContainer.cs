using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>Keeps one of its children chosen. It can tint the chosen child, as in a row of tabs, or hide the others, as with the tabs' panels.</summary>
public class CtlMutexContainer : GameBehaviour
{
    /// <summary>The children to choose from. An empty list stands for all children.</summary>
    public SceneObject[] childrenList = [];

    public SceneObject activeChild;

    public bool modeSwitchColor, modeSwitchActive;

    /// <summary>Whether the first child is chosen each time the container is shown.</summary>
    public bool startsAnew;

    private SceneObject beforeVisit;

    private IReadOnlyList<SceneObject> members => childrenList.Length > 0 ? childrenList : Object.Children;

    public override void OnEnabled()
    {
        if (startsAnew) activeChild = childrenList[0];
        if (activeChild is not null) setActiveChild(activeChild);
    }

    public override void OnDisabled()
    {
        if (beforeVisit is not null) (activeChild, beforeVisit) = (beforeVisit, null);
    }

    /// <summary>Chooses a child only until the container is hidden. The next time, it shows again what it showed before.</summary>
    public void Visit(SceneObject child)
    {
        beforeVisit ??= activeChild;
        activeChild = child;
    }

    public virtual void switchColor()
    {
        foreach (var child in members)
        {
            if (child?.Get<CtlMutexElement>() is not { } tab) continue;
            if (child == activeChild) tab.setActiveImage();
            else tab.setInactiveImage();
        }
    }

    public virtual void switchActive()
    {
        foreach (var child in members) child?.Active = child == activeChild;
    }

    public virtual void setActiveChild(SceneObject activeOne)
    {
        activeChild = activeOne;
        if (modeSwitchColor) switchColor();
        if (modeSwitchActive) switchActive();
    }

    /// <summary>Forgets which child is chosen, but changes nothing on the screen.</summary>
    public virtual void removeActiveChild() => activeChild = null;
}

/// <summary>A tab. When it is pressed, it becomes the chosen tab, and its panel is shown.</summary>
public class CtlMutexElement : GameBehaviour, IPointerDown
{
    private static readonly SKColorF Chosen = new(0.43f, 1, 0.83f, 0.59f), Other = new(1, 1, 1, 0.59f);

    /// <summary>The row of tabs that this one belongs to.</summary>
    public CtlMutexContainer mutexContainer;

    public Image elementSprite;

    /// <summary>If true, the tab looks chosen when it is first shown, provided that no other tab has been chosen by then.</summary>
    public bool isInitElement;

    /// <summary>The panel that this tab shows, and the container of all the tabs' panels. Both may be missing.</summary>
    public SceneObject relatedUI;
    public CtlMutexContainer MainContainer;

    public override void OnStarted()
    {
        if (isInitElement && (mutexContainer?.activeChild ?? Object) == Object) setActiveImage();
    }

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        mutexContainer.setActiveChild(Object);
        MainContainer?.setActiveChild(relatedUI);
    }

    public virtual void setInactiveImage() => elementSprite.Color = Other;

    public virtual void setActiveImage() => elementSprite.Color = Chosen;
}

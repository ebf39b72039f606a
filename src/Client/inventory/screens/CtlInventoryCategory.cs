/*
 * Draws one unit type's button from the inventory screen's state and, when pressed, has the screen
 * list that type's scrolls, items or recipes. Each frame updateUI gathers the screen's mode, the
 * unit phase, the star count and whether the type is chosen, and it redraws only if one of them
 * changed. Phase 0 means locked, which dims the button and blocks presses. The screen sets
 * isScroll and isCraft when it switches tabs, and turns the ready mark on and off itself.
 */
using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A button for a type of soldiers. It lists their scrolls or recipes, depending on the open tab.</summary>
public class CtlInventoryCategory : GameBehaviour, IPointerDown
{
    private static readonly SKColorF Chosen = new(0.58f, 1, 0.58f);

    public string unitType = "";

    /// <summary>What the button lists.</summary>
    public bool isScroll, isItem, isCraft;

    [Scene] public Image back;
    [Scene("unitIcon")] public Image unitIconImage;
    [Scene("unitName")] public Text unitNameText;
    [Scene("stars")] public Image[] stars;

    /// <summary>A mark that is shown while a scroll for these soldiers can be activated.</summary>
    [Scene] public SceneObject ready;

    /// <summary>
    /// The state last drawn. OnEnabled sets it to null, which equals no real state, so the next
    /// updateUI redraws.
    /// </summary>
    private (int Mode, int Phase, int Stars, bool Chosen)? shown;

    private CtlInventoryUI screen => u.ctlInventoryUI;
    private int phase => screen.mode == 1 ? i.getBroCurrentUnitPhaseByType(unitType) : u.getUnitPhaseByType(unitType);

    public override void OnEnabled()
    {
        shown = null;
        updateUI();
    }

    public override void OnFrame() => updateUI();

    public virtual void updateUI()
    {
        var now = (screen.mode, phase, screen.pointer.Int("units", unitType, "star"), screen.unitType == unitType);
        if (shown == now) return;
        shown = now;
        var unlocked = now.phase != 0;
        Object.Get<Button>().Interactable = unlocked;
        back.Color = unlocked && now.Item4 ? Chosen : Pressable.Available;
        back.Alpha = unitIconImage.Alpha = unlocked ? 1 : 0.45f;
        unitIconImage.Sprite = u.getUnitImageByTypePhase(unitType, now.phase);
        unitNameText.Value = unlocked ? u.getUnitShowNameByTypePhase(unitType, now.phase) : "?";
        // A locked type shows no stars, even if the owner's record holds some.
        updateStars(unlocked ? now.Item3 : 0);
    }

    public virtual void updateStars(int starCount) => stars.Light(starCount);

    public virtual void OnPointerDown(PointerEvent pointer)
    {
        // Checked here as well, apart from the Interactable flag that updateUI sets on the Button.
        if (phase == 0) return;
        if (isScroll) screen.loadInventory("scroll", unitType);
        if (isItem) screen.loadInventory("item", unitType);
        if (isCraft) screen.loadInventory("craft", unitType);
    }
}

using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One type of the brotherhood's soldiers. The player moves a slider or types a number to say how many he wants to borrow.</summary>
public class CtlBroBorrowUnit : GameBehaviour
{
    public string unitType;

    /// <summary>The slider's position, from 0 for no soldiers to 1 for <see cref="maxBorrowAmount"/>.</summary>
    public float cursor;

    public int maxPopulation, populationPerUnit;

    /// <summary>How many soldiers the player can borrow, and how many the brotherhood has.</summary>
    public int maxBorrowAmount, maxBroAmount;

    public int borrowCount;

    [Scene("broBorrowUI")] public CtlBroBorrowUI ctlBroBorrowUI;
    [Scene] public Panel itemBG;
    [Scene] public Image unitIcon, populationIcon;
    [Scene] public Text unitName, populationNumber, borrowNr;
    [Scene("borrowInput")] public InputField borrowCountInputField;
    [Scene("sliderItem")] public Slider slider;
    [Scene("lock")] public SceneObject padlock;

    /// <summary>Shows the current state. If fewer soldiers are available than the player has chosen, this also reduces the chosen number.</summary>
    public virtual void updateUI()
    {
        refresh();
        var open = u.isBroUnitTypeUnlocked(unitType);
        itemBG.Alpha = open ? 1 : 0.4f;
        padlock.Active = !open;
        slider.Alpha = borrowCountInputField.Alpha = open ? 1 : 0.4f;
        slider.Interactable = borrowCountInputField.Interactable = open;
        unitIcon.Color = populationIcon.Color = open ? Pressable.Available : Pressable.Unavailable;
        unitIcon.Sprite = u.getBroCurrentUnitImageByType(unitType);
        (unitName.Value, unitName.Instead) = open ? (u.getBroUnitTitle(unitType), null) : ("?", u.getBroUnlockNotice(unitType));
        populationNumber.Value = open ? u.getBroCurrentUnitPopulationByType(unitType) : "0";
        showCount();
        if (borrowCount > maxBorrowAmount) take(maxBorrowAmount);
    }

    public virtual void OnSliderChange() => sliderSetBorrowCount();

    public virtual void sliderSetBorrowCount()
    {
        cursor = slider.Value;
        borrowCount = Math.Max(0, (int)MathF.Floor(cursor * maxBorrowAmount));
        choose();
    }

    /// <summary>Uses the typed number. If the text isn't a number, the field shows the previous count again.</summary>
    public virtual void endInputBorrowCount()
    {
        var isNumber = int.TryParse(borrowCountInputField.Value, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var typed);
        if (isNumber) take(Math.Clamp(typed, 0, maxBorrowAmount));
        else showCount();
    }

    /// <summary>Uses the number while the player is still typing, so that the rest of the screen is up to date. An empty field changes nothing.</summary>
    public virtual void typeBorrowCount()
    {
        if (int.TryParse(borrowCountInputField.Value, out _)) endInputBorrowCount();
    }

    /// <summary>Sets the slider back to 0, unless it belongs to <paramref name="targetType"/>.</summary>
    public virtual void resetSlider(string targetType)
    {
        if (unitType == targetType) return;
        slider.SetSilently(0);
        (cursor, borrowCount) = (0, 0);
        showCount();
    }

    private void refresh()
    {
        maxPopulation = i.getMaxBorrowPopulation();
        populationPerUnit = i.getBroCurrentUnitPopulationByType(unitType);
        maxBroAmount = i.getBroUnitOwnedByType(unitType);
        maxBorrowAmount = populationPerUnit == 0 ? 0 : Math.Clamp(maxPopulation / populationPerUnit, 0, Math.Max(0, maxBroAmount));
    }

    private void take(int count)
    {
        borrowCount = count;
        cursor = maxBorrowAmount == 0 ? 0 : (float)count / maxBorrowAmount;
        slider.SetSilently(cursor);
        choose();
    }

    private void choose()
    {
        showCount();
        ctlBroBorrowUI.choose(unitType, borrowCount, populationPerUnit * borrowCount);
    }

    private void showCount()
    {
        borrowCountInputField.ShowCount(borrowCount);
        borrowNr.Value = u.getNumberText(borrowCount) + "/" + u.getNumberText(maxBorrowAmount);
    }
}

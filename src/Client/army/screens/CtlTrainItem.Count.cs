namespace Quorvel.Client;

/// <summary>The slider counts in room of the camps, the field in soldiers. Each follows the other.</summary>
public partial class CtlTrainItem
{
    private int room => (int)ctlTrainUI.room;

    public virtual void OnSliderChange() => sliderSetTrainCount();

    /// <summary>Where not one more has room, the slider doesn't leave its beginning.</summary>
    public virtual void sliderSetTrainCount()
    {
        if (places == 0 || room < places) slider.SetSilently(0);
        Take(places == 0 ? 0 : Round.ToInt(Math.Max(0, room) * slider.Value) / places);
    }

    /// <summary>What isn't a number gives way to the count that stands in the order; what is too much becomes the most that fits.</summary>
    public virtual void endInputTrainCount()
    {
        if (!int.TryParse(trainCountInputField.Value, out var count))
        {
            trainCountInputField.SetSilently(ctlTrainUI.trainData.Int(unitType + "Amount").ToString());
            return;
        }
        xDebug.Log("输入兵种训练数量 " + count);
        Order(places == 0 ? 0 : Math.Clamp(count, 0, Math.Max(0, room) / places));
    }

    internal void Order(int count)
    {
        slider.SetSilently(room <= 0 ? 0 : (float)(count * places) / room);
        Take(count);
    }

    /// <summary>What is typed counts at once, so that the order's price and its button follow; an emptied field waits for its number.</summary>
    public virtual void typeTrainCount()
    {
        if (int.TryParse(trainCountInputField.Value, out _)) endInputTrainCount();
    }

    public virtual void resetSlider()
    {
        slider.SetSilently(0);
        Take(0);
    }

    private void Take(int count)
    {
        trainCountInputField.SetSilently(count.ToString());
        if (ctlTrainUI.trainData is not { } order || order.Int(unitType + "Amount") == count) return;
        order.SetField(unitType + "Amount", count);
        ctlTrainUI.updateUI();
    }
}

namespace Quorvel.Client;

/// <summary>The slider counts places in the camps, the field counts soldiers. Each follows the other.</summary>
public partial class CtlTrainItem
{
    private int room => (int)ctlTrainUI.room;

    public virtual void OnSliderChange() => sliderSetTrainCount();

    /// <summary>Takes the number of soldiers from the slider. If the camps can't hold even one more soldier, the slider stays at zero.</summary>
    public virtual void sliderSetTrainCount()
    {
        if (places == 0 || room < places) slider.SetSilently(0);
        Take(places == 0 ? 0 : Round.ToInt(Math.Max(0, room) * slider.Value) / places);
    }

    /// <summary>
    /// Takes the number of soldiers from the field. If the text isn't a number, the field shows the last number again. If the number is too high, the
    /// highest possible number takes its place.
    /// </summary>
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

    /// <summary>
    /// Takes a number while the player is still typing, so that the price and the button follow at once. An empty field changes nothing.
    /// </summary>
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

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A slider and a text field with which the player chooses how many soldiers of one kind march.</summary>
public class RTSDeploySlider : GameBehaviour
{
    /// <summary>The soldiers' group, which is "units", "special" or "general", and their key in it.</summary>
    public string deployType, subType;

    /// <summary>The record of these soldiers in the place that they march from, and how many soldiers of each kind the player has chosen.</summary>
    public XSONObject sourceData, targetData;

    /// <summary>The slider's position, from 0 to 1.</summary>
    public float cursor;

    public RTSDeploySource deploySource;

    [Scene("deployCount")] public InputField deployCountInputField;
    [Scene("sliderItem")] public Slider slider;

    internal bool takesAll => targetData.Int(deployType, subType) >= own;

    private int own => Math.Max(0, sourceData.Int("own"));

    public virtual void resetUI() => show(0);

    /// <summary>Adjusts the slider to the number of soldiers that the place has now, and chooses the given number of them.</summary>
    internal void show(int chosen)
    {
        slider.Interactable = deployCountInputField.Interactable = own > 0;
        choose(chosen);
        if (chosen == 0) targetData.At(deployType)?.RemoveField(subType);
    }

    public virtual void OnSliderChange()
    {
        sliderSetDeployCount();
        deploySource.setActiveSource();
    }

    public virtual void sliderSetDeployCount()
    {
        cursor = slider.Value;
        take((int)(own * (double)cursor));
    }

    /// <summary>
    /// Called after each change of the text, so that the button that sends the soldiers is updated at once. If the text isn't a number, nobody is chosen.
    /// </summary>
    public virtual void endInputDeployCount()
    {
        if (int.TryParse(deployCountInputField.Value, out var count)) xDebug.Log("输入兵种deploy数量 " + count);
        choose(count);
        deploySource.setActiveSource();
    }

    /// <summary>Chooses the given number of soldiers, or all of them if there are fewer.</summary>
    internal void choose(int count)
    {
        count = Math.Clamp(count, 0, own);
        cursor = own == 0 ? 0 : (float)count / own;
        slider.SetSilently(cursor);
        take(count);
    }

    private void take(int count)
    {
        targetData.At(deployType)?.SetField(subType, count);
        deployCountInputField.ShowCount(count);
    }
}

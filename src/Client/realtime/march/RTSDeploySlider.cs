using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>How many soldiers of a kind march: as many as the slider or the field says.</summary>
public class RTSDeploySlider : GameBehaviour
{
    /// <summary>"units", "special" or "general", and the entry there.</summary>
    public string deployType, subType;

    /// <summary>The soldiers whom the source has, and what has been chosen from all its troops.</summary>
    public XSONObject sourceData, targetData;

    /// <summary>The slider's place.</summary>
    public float cursor;

    public RTSDeploySource deploySource;

    [Scene("deployCount")] public InputField deployCountInputField;
    [Scene("sliderItem")] public Slider slider;

    internal bool takesAll => targetData.Int(deployType, subType) >= own;

    private int own => Math.Max(0, sourceData.Int("own"));

    /// <summary>None of them march.</summary>
    public virtual void resetUI() => show(0);

    /// <summary>Shows who is there now, with that many chosen.</summary>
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

    /// <summary>What is typed counts at once, so that the button follows. Anything that isn't a number chooses nobody.</summary>
    public virtual void endInputDeployCount()
    {
        if (int.TryParse(deployCountInputField.Value, out var count)) xDebug.Log("输入兵种deploy数量 " + count);
        choose(count);
        deploySource.setActiveSource();
    }

    /// <summary>Chooses that many of them, or as many as there are.</summary>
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

using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>One nation to choose: its flag and its code.</summary>
public class CtlNationItem : GameBehaviour
{
    public string nation;

    [Scene("Nation")] public Image NationImage;
    [Scene("NationName")] public Text NationNameText;

    public virtual void manualUpdate()
    {
        NationImage.SpriteName = nation;
        NationNameText.Value = nation;
    }
}

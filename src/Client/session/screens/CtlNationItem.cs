using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A nation that the player can choose, shown by its flag and its code.</summary>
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

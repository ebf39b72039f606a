using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A scroll or an item of the inventory, in a list or enlarged: its picture, its name, and how many there are.</summary>
public class InventoryItem : GameBehaviour
{
    public string itemType = "", itemIndex = "";

    [Scene("Icon")] public Image itemIcon_img;
    [Scene("Name")] public Text itemName_text;
    [Scene("Count")] public Text itemCount_text;
}

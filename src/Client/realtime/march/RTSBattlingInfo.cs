/*
 * Fills two matching sets of nation image, name and VIP text from the "p1" and "p2" parts of one
 * record, which must be assigned before the object is enabled, or else updateUI must be called
 * afterwards.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Who fights whom for a place on the battle map.</summary>
public class RTSBattlingInfo : GameBehaviour
{
    /// <summary>The record of the fight: "p1" attacks, and "p2" defends.</summary>
    public XSONObject sourceData;

    [Scene("p1Nation")] public Image p1NationImage;
    [Scene("p1Name")] public Text p1NameText;
    [Scene("p1VIP")] public Text p1VIPText;
    [Scene("p2Nation")] public Image p2NationImage;
    [Scene("p2Name")] public Text p2NameText;
    [Scene("p2VIP")] public Text p2VIPText;

    public override void OnEnabled()
    {
        // Without a record, the fields stay as they are; updateUI indexes it at once and would
        // throw on null.
        if (sourceData is not null) updateUI();
    }

    public virtual void updateUI()
    {
        show(sourceData["p1"], p1NationImage, p1NameText, p1VIPText);
        show(sourceData["p2"], p2NationImage, p2NameText, p2VIPText);
    }

    private void show(XSONObject side, Image nation, Text name, Text vip)
    {
        nation.Sprite = u.getSprite(side.Text("nation"));
        name.Value = side.Text("username");
        // The record holds VIP points, so the level is derived from them at each update.
        vip.Value = i.getVIPLevelByPoints(side.Int("vipPoints")).ToString();
    }
}

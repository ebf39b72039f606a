/*
 * Lists the throne positions that the player holds and adds up their bonuses. Enabling the panel
 * or calling updateUI runs both steps, and each asks heldPositions afresh. The rows don't follow
 * later changes of the thrones by themselves: updateUI has to be called again.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The positions that the player holds at the thrones, such as "emperor", and the sum of their bonuses.</summary>
public class RTSSelfPositionUI : GameBehaviour
{
    [Scene("positionList")] public List<RTSSelfPositionItem> positionItemList;
    [Scene] public SceneObject noPositions, totalBuff;
    [Scene("moneyBuffNr")] public Text moneyBuffNrText;
    [Scene("materialBuffNr")] public Text materialBuffNrText;
    [Scene("atkBuffNr")] public Text atkBuffNrText;
    [Scene("hpBuffNr")] public Text hpBuffNrText;

    public override void OnEnabled()
    {
        fillPositions();
        showTotalBuff();
    }

    public virtual void updateUI() => OnEnabled();

    /// <summary>
    /// Row n shows the nth held position. With three positions and five rows, the last two rows are
    /// hidden; positions beyond the last row aren't listed, but still count in the totals.
    /// </summary>
    public virtual void fillPositions()
    {
        var held = i.heldPositions().ToList();
        noPositions.Active = held.Count == 0;
        totalBuff.Active = held.Count > 0;
        for (var at = 0; at < positionItemList.Count; at++)
        {
            positionItemList[at].Object.Active = at < held.Count;
            if (at >= held.Count) continue;
            (positionItemList[at].throneKey, positionItemList[at].sourceData) = (held[at].Throne, XSONObject.obj.With(("positionKey", held[at].Position)));
            positionItemList[at].updateUI();
        }
    }

    public virtual void showTotalBuff()
    {
        foreach (var (number, field) in (ReadOnlySpan<(Text, string)>)[(moneyBuffNrText, "money"), (materialBuffNrText, "material"), (atkBuffNrText, "atk"), (hpBuffNrText, "hp")])
        {
            // Losses are already negative here: settings of 15 and 110 give 15 - 10 = 5, shown as
            // "+5%".
            var total = i.heldPositions().Sum(held => i.positionBonus(held.Position, field));
            // A sum of 0, even one where gains and losses cancel out, hides the number's whole
            // parent.
            number.Object.Parent.Active = total != 0;
            number.Value = total.ToString("+0;-0") + "%";
        }
    }
}

/// <summary>One of the positions that the player holds.</summary>
public class RTSSelfPositionItem : GameBehaviour
{
    public string positionKey;

    /// <summary>The throne to which the position belongs: "World", or a nation.</summary>
    public string throneKey;

    /// <summary>The position's record, with its "positionKey".</summary>
    public XSONObject sourceData;

    [Scene("title")] public Text titleText;
    [Scene("nationIcon")] public Image nationIconImage;

    /// <summary>
    /// Reads throneKey and sourceData, so fillPositions sets both before this call.
    /// </summary>
    public virtual void updateUI()
    {
        positionKey = sourceData.Text("positionKey");
        titleText.Value = u.getRTSPositionTitle(positionKey);
        nationIconImage.Sprite = u.getThroneIcon(throneKey);
    }
}

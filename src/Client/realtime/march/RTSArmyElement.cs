using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>An army on the battle map: whose it is, and its soldiers.</summary>
public class RTSArmyElement : GameBehaviour
{
    /// <summary>The record of a march, or of troops in a place.</summary>
    public XSONObject sourceData;

    [Scene("playerName")] public Text playerNameText;
    [Scene("playerNation")] public Image playerNationImage;
    [Scene("broIcon")] public Image broIconImage;
    [Scene("broName")] public Text broNameText;
    [Scene("vipNr")] public Text vipNrText;
    [Scene("unitList")] public List<CtlUnitInfo> unitItemList;
    [Scene("specialList")] public List<CtlSpecialInfo> specialItemList;
    [Scene("generalList")] public List<CtlGeneralInfo> generalItemList;

    public override void OnEnabled()
    {
        if (sourceData is not null) updateUI();
    }

    public virtual void updateUI()
    {
        playerNameText.Value = sourceData.Text("username");
        playerNationImage.Sprite = u.getSprite(sourceData.Text("nation"));
        var isMember = sourceData.HasField("brotherhoodName");
        broNameText.ShowBrotherhood(isMember ? sourceData.Text("brotherhoodName") : null);
        broIconImage.Object.Parent.Active = isMember;
        if (isMember) broIconImage.Sprite = u.getSprite(sourceData.Text("brotherhoodIcon"));
        vipNrText.Value = i.getVIPLevelByPoints(sourceData.Int("vipPoints")).ToString();
        unitItemList.ShowTroops(sourceData["units"], (row, name, soldiers) => row.unitType = soldiers.Text("unitType"));
        specialItemList.ShowTroops(sourceData["special"], (row, name, soldiers) => row.unitKey = name);
        generalItemList.ShowTroops(sourceData["general"], (row, name, soldiers) => row.unitKey = name);
    }
}

public static class TroopLists
{
    /// <summary>Shows one entry of a group of troops in each row. Rows that aren't needed are hidden, and entries without a row aren't shown.</summary>
    public static void ShowTroops<T>(this List<T> rows, XSONObject troops, Action<T, string, XSONObject> name) where T : ArmyEntryInfo
    {
        for (var at = 0; at < rows.Count; at++)
        {
            var row = rows[at];
            if (at < (troops?.Count ?? 0))
            {
                row.sourceData = troops[at];
                name(row, troops.keys[at], troops[at]);
                row.refreshInfo();
                row.Object.Active = true;
            }
            else row.Object.Active = false;
        }
    }
}

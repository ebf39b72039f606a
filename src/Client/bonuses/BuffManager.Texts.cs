using System.Globalization;

namespace Quorvel.Client;

/// <summary>What speeds up the player's buildings, in words.</summary>
public partial class BuffManager
{
    public virtual string getTimesandProductBuffInfo() => inTotal(getTimesandProductBuff());
    public virtual string getCivResProductBuffInfo() => inTotal(getCivResProductBuff());
    public virtual string getMoneyProductBuffInfo() => inTotal(getMoneyProductBuff());
    public virtual string getMaterialProductBuffInfo() => inTotal(getMaterialProductBuff());

    public virtual string getMoneyPolicyBuffInfo() => byCouncil(getMoneyPolicyBuff());
    public virtual string getMaterialPolicyBuffInfo() => byCouncil(getMaterialPolicyBuff());

    private string inTotal(float buff) => string.Create(CultureInfo.InvariantCulture, $"{i.lng.getText("BoostInTotal")} {buff * 100:G7}%");

    private string byCouncil(float buff) => $"{i.lng.getText("SCBoost")} +{Round.ToInt(buff * 100)}%";
}

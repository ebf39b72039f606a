using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The council's screens, and texts about what the council gives.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject councilUI;

    public virtual string getCouncilPolicyRequireNr(int index) => getNumberText(i.getCouncilPolicyRequireNr(index));
    public virtual string getCouncilPolicyRequireType(int index) => text(i.getCouncilPolicyRequireType(index) == 1 ? "NeedRespect" : "NeedCivilization");
    public virtual Sprite getCouncilPolicyRequireCheckSign(int index) => checkSign(i.getCouncilPolicyRequireCheck(index));

    /// <summary>What a policy does, how strong its effect is, and what all players get from it. Null if there is no such policy.</summary>
    public virtual string getCouncilPolicyDesc(int index)
    {
        if (i.policy(index) is null)
        {
            xDebug.Log("getCouncilPolicyDesc index " + index);
            return null;
        }
        var strength = DataEngine.isMission(index) ? text("PolicyDescAdd")
            : $"({getGreenText(i.getCouncilPolicyFuncNum(index) + "%")}{text(i.getCouncilPolicyRequireNr(index) == 1 ? "BuffInTotal" : index is 2 or 16 ? "Reduce" : "PolicyBuff")})";
        return $"{text($"policy{index}Desc")}{strength}; {text("AllPlayers")}{getGreenText(text("Shop50Bonus"))}";
    }

    /// <summary>The time until the player can pay tribute to the council again.</summary>
    public virtual string getCouncilRespectCountdown() => getCountdownText(tributeLeft);

    /// <summary>Shows when the player can pay tribute again, such as "in 11:06:40". On a button, the time alone wouldn't say what it means.</summary>
    internal void showTributeCountdown(Text label)
    {
        var left = getCouncilRespectCountdown();
        showCountdown(label, 0, left);
        // Leaves out the hundredths: here they would be as large as the rest, and look like seconds.
        label.Instead = text("InTime").Replace("[1]", tributeLeft < LastSpan ? left[..Math.Max(0, left.LastIndexOf(':'))] : left);
    }

    private long tributeLeft => i.d.db.Long("playerInfo", "councilTributeUntil") - i.d.serverTime;

    public virtual string getCouncilTotalShopBuff() => i.d.db.Long("councils", "current", "shopBuff") + "%";

    /// <summary>The bonus that armies get from the council's newest policy for the world war, in percent.</summary>
    public virtual string getCouncilTotalWWBuff() =>
        i.getCouncilPolicies() is var policies && policies.Text("activeBuffPolicy") is { Length: > 0 } newest ? policies.Long(newest, "funcNum") + "%" : "0%";

    public virtual string getCouncilWWBuff() => exactPercent(i.bm.getWorldWarBuff());
    public virtual string getCouncilWWBuffDesc() => getCouncilWWBuff() + text("CouncilWWBuff");

    /// <summary>The player's bonus in ordinary battles: half of what the council adds to his army in the world war.</summary>
    public virtual string getCouncilWWMatchBuff() => exactPercent(i.bm.getWorldWarMatchBuff());
    public virtual string getCouncilWWMatchBuffDesc() => getCouncilWWMatchBuff() + text("CouncilWWBuff");

    /// <summary>The time sand that training costs now, in percent of the usual amount.</summary>
    public virtual string getCouncilTSTrainBuff() => Round.ToInt(i.bm.getTSTrainBuff() * 100) + "%";
    public virtual string getCouncilTSTrainBuffDesc() => $"{text("CouncilTSBuff")} {getCouncilTSTrainBuff()} !";

    private static string exactPercent(float share) => (share * 100).ToString("0.0", CultureInfo.InvariantCulture) + "%";
}

using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// A seat in the council: the brotherhood that has it, its share of all donated civilization points, and the bonus for its army.
/// </summary>
public class CtlCouncilRankItem : GameBehaviour
{
    private const string Nothing = "- -";

    [Scene] public Panel row;
    [Scene] public Image rankIcon, broIcon, broNation;
    [Scene] public Text broNationName, broName, creatorName, broContribution, broBuff;

    /// <summary>The seat's position among all seats, from 0.</summary>
    public int index;

    /// <summary>1 while a brotherhood has this seat, otherwise 0.</summary>
    public int real;

    /// <summary>True if the seat belongs to the player's brotherhood.</summary>
    internal bool isOwn;

    public virtual void updateUI()
    {
        var member = real == 1 ? i.getCouncilMembers()[index] : null;
        isOwn = member is not null && member.Text("ubid") == i.getUBID();
        row.ShowReady(isOwn);
        foreach (var part in new[] { broIcon, broNation }) part.Object.Active = member is not null;
        if (member is null)
        {
            rankIcon.SpriteName = "SC" + (index + 1);
            (broName.Value, broNationName.Value) = (i.lng.getText("Vacancy"), "");
            (creatorName.Value, broContribution.Value, broBuff.Value) = (Nothing, Nothing, Nothing);
            return;
        }
        var (info, all) = (member["brotherhoodInfo"], i.getCouncilCivilization());
        (rankIcon.SpriteName, broIcon.SpriteName) = ("SC" + member.Int("rank"), info.Text("brotherhoodIcon"));
        broNation.Sprite = u.getCountryIcon(info.Text("brotherhoodNation"));
        broNationName.Value = u.getCountryFullName(info.Text("brotherhoodNation"));
        (broName.Value, creatorName.Value) = (info.Text("brotherhoodName"), info.Text("president"));
        broContribution.Value = percent(all == 0 ? 0 : (float)member.Long("civPoints") / all * 100);
        broBuff.Value = percent(member.Int("buff") / 100f);
    }

    private static string percent(float number) => number.ToString("0.0", CultureInfo.InvariantCulture) + "%";
}

/*
 * Supplies the war screens with the state of the war, the player's remaining chances and a
 * description of the enemy. The state comes from the data engine as a BroWarStatus, and the enemy
 * is a record nested in the brotherhood's own. Nothing is stored between calls, so the answers
 * follow the record as it changes.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The brotherhood's war, and its enemy.</summary>
public partial class UIEngine
{
    [Scene] public SceneObject broWarUI, broWantedUI;
    [Scene("broWantedUI")] public CtlBroWantedUI ctlBroWantedUI;

    /// <summary>
    /// Looked up at each use, because replaceBroData swaps the whole record and a kept reference
    /// would go on showing the old enemy.
    /// </summary>
    private XSONObject oppBro => brotherhood.At("oppBro");

    public virtual bool isBrotherhoodAtWar() => i.isBrotherhoodInWar();
    public virtual bool isBrotherhoodMatchingWar() => i.getBrotherhoodWarStatus() == BroWarStatus.Searching;

    /// <summary>The time until the last minutes of the war, in which no new battle may begin.</summary>
    public virtual string getBroWarCountdownText() => getCountdownText(brotherhood.Long("warUntil") - DataEngine.LastBattles - i.d.serverTime);

    /// <summary>
    /// The chances belong to the player's own entry among the members, found by his uuid.
    /// </summary>
    public virtual string getBroWarChanceLeftText() => text("BroWarChanceLeft") + " " + brotherhood.Int("members", i.d.uuid, "chanceLeft");

    /// <summary>
    /// A status without a case of its own gives null, not an empty text.
    /// </summary>
    public virtual string getBrotherhoodWarStatus() => i.getBrotherhoodWarStatus() switch
    {
        BroWarStatus.Peace => text("StatusNotInWar"),
        BroWarStatus.Searching => text("StatusWarMatching"),
        BroWarStatus.AtWar => text("StatusInWar"),
        _ => null,
    };

    public virtual Sprite getOppBrotherhoodIconImage() => getSprite(oppBro.Text("brotherhoodIcon"));
    public virtual string getOppBrotherhoodNationName() => getCountryFullName(oppBro.Text("brotherhoodNation"));
    public virtual Sprite getOppBrotherhoodNationImage() => getCountryIcon(oppBro.Text("brotherhoodNation"));
    public virtual string getOppBrotherhoodName() => oppBro.Text("brotherhoodName");
    /// <summary>
    /// The bare number, unlike getBrotherhoodLv, which puts "Lv. " in front.
    /// </summary>
    public virtual string getOppBrotherhoodLv() => i.getOppBrotherhoodLv().ToString();
    public virtual float getOppBrotherhoodLvProcess() => i.getOppBrotherhoodLvProcess();
    [Obsolete("Always returns the same value: kept as part of the public interface.")] public virtual string getOppBrotherhoodCreatorName() => "";
    public virtual string getOppBrotherhoodHonor() => getNumberText(oppBro.Long("gloryMedals"));
    public virtual string getOppBrotherhoodWarPoints() => getNumberText(oppBro.Long("proPoints"));
}

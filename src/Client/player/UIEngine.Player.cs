/*
 * Derives every level shown from prestige through levelBy, whose whole part is the level and whose
 * fraction is the progress towards the next.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's name, level and medals. Level 3, for example, starts at 200 * 3 * 3 = 1,800 prestige.</summary>
public partial class UIEngine
{
    public virtual string getCurrentLv() => getPlayerLvByPrestige(prestige);
    public virtual int getCurrentLvNumber() => (int)levelBy(prestige);
    public virtual string getPlayerLvByPrestige(int prestige) => ((int)levelBy(prestige)).ToString();
    public virtual float getCurrentLvPercent() => levelBy(prestige) % 1;
    public virtual string getPlayerName() => i.d.db.Text("playerInfo", "username");
    public virtual string getGloryMedals() => i.d.db.Long("battles", "gloryMedals").ToString();

    private int prestige => i.d.db.Int("playerInfo", "prestige");

    /// <summary>
    /// For example, 2,450 prestige gives the root of 12.25, which is 3.5: level 3, with a progress
    /// of 0.5. Negative prestige counts as 0.
    /// </summary>
    public static float levelBy(long prestige) => MathF.Sqrt(Math.Max(0, prestige) / 200f);
}

/*
 * Turns spy levels into texts, through keys built from the level, and into pictures, through
 * building data.
 */
using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    /// <summary>
    /// "lv3" gives the key "BlackSuiteName3"; a bare "3" gives the same.
    /// </summary>
    public virtual string getSpySkillNameByLv(string lv) => text("BlackSuiteName" + lv.Replace("lv", ""));
    public virtual string getSpySkillDescByLv(string lv) => text("BlackSuiteDesc" + lv.Replace("lv", ""));

    public virtual Sprite getSpySkillImageByLv(string lv)
    {
        // Looks the level up unstripped, so here "lv3" and "3" are different keys.
        var row = i.d.db.At("Buildings", "BlackSuite", lv);
        if (row is null) xDebug.LogError("getSpySkillDescByLv unknown lv");
        return getSprite(row is null ? SpriteLibrary.None : row.Text("name"));
    }

    public virtual Sprite getSpyImage() => getSprite(i.d.db.Int("buildings", "blackSuiteLv") switch { < 4 => "MedievalSpy", < 8 => "Spy", _ => "ModernSpy" });

    public virtual string getIntelligenceDescByLv(string lv) => text("Intelligence" + lv);
}

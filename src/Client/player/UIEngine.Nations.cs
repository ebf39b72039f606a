using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The player's nation, and the flag and name of any nation, found by its code.</summary>
public partial class UIEngine
{
    public virtual string getPlayerNation() => i.d.db.Text("playerInfo", "nation");
    public virtual string getPlayerNationFullName() => getCountryFullName(getPlayerNation());
    public virtual Sprite getPlayerNationImage() => getCountryIcon(getPlayerNation());

    public virtual Sprite getCountryIcon(string nation) => spriteOf(nation);
    public virtual string getCountryFullName(string nation) => text(nation);
}

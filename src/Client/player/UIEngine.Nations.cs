using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Nations by their codes, which name both their flags and their texts.</summary>
public partial class UIEngine
{
    public virtual string getPlayerNation() => i.d.db.Text("playerInfo", "nation");
    public virtual string getPlayerNationFullName() => getCountryFullName(getPlayerNation());
    public virtual Sprite getPlayerNationImage() => getCountryIcon(getPlayerNation());

    public virtual Sprite getCountryIcon(string nation) => spriteOf(nation);
    public virtual string getCountryFullName(string nation) => text(nation);
}

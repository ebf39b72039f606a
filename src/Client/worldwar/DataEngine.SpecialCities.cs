namespace Quorvel.Client;

/// <summary>Some of the world's cities count more than others.</summary>
public partial class DataEngine
{
    public virtual bool isCityInSpecialList(string id) => d.db.At("gameSettings", "worldWarSettings", "specialCityList")?.HasField(id) == true;
    public virtual int getSpecialCityScore() => d.db.Int("gameSettings", "worldWarSettings", "specialCityScore");
}

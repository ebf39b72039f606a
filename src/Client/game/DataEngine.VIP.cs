namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual int getVIPPoints() => player["vip"]["currentPoints"].GetNumber();
}

/*
 * Reads the player's VIP points straight from the "vip" record, keeping no copy.
 */
namespace Quorvel.Client;

public partial class DataEngine
{
    public virtual int getVIPPoints() => player["vip"]["currentPoints"].GetNumber();

    public virtual int getVIPLevel() => 0;

    public virtual void incVIPPoints(int incPoints)
    {
    }
}

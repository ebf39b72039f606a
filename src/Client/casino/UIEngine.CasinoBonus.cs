namespace Quorvel.Client;

/// <summary>What the council adds to the casino's prizes.</summary>
public partial class UIEngine
{
    public virtual string getCouncilCasinoBuff() => Round.ToInt(i.bm.getCasinoBuff() * 100) + "%";

    public virtual string getCouncilCasinoBuffDesc() => text("CasinoBuff") + " " + getCouncilCasinoBuff() + " !";
}

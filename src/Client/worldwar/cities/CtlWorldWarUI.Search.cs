namespace Quorvel.Client;

/// <summary>What a search has found stands in the place of a nation's cities.</summary>
public partial class CtlWorldWarUI
{
    public void setFoundPageVars(XSONObject cities)
    {
        targetNation = "";
        setList("nation", cities);
    }
}

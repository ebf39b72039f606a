using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    public virtual Sprite getBroCurrentUnitImageByType(string unitType) => getUnitImageByTypePhase(unitType, i.getBroCurrentUnitPhaseByType(unitType));
    public virtual string getBroCurrentUnitShowNameByType(string unitType) => getUnitShowNameByTypePhase(unitType, i.getBroCurrentUnitPhaseByType(unitType));
}

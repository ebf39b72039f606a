using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>Launches a strike on the place that has this component.</summary>
public class CtlRTSSkillCall : GameBehaviour
{
    private const int Missiles = 6;

    public string planeName, expName;

    public virtual void activate()
    {
        var skill = u.Launch("RTS/RTSSkill", Object.Position);
        skill.Get<CtlRTSSkill>().init(Object, planeName, $"Missil_0{Stage.Random.Next(1, Missiles + 1)}", expName);
    }
}

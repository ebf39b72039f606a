using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>A self-check that can be added to a scene. It logs whether a <see cref="Value"/> compares correctly with other whole numbers.</summary>
public sealed class NTest : Behaviour
{
    public override void OnCreated()
    {
        long before = 1513661167605;
        var val = new Value(1513661167626);
        if (before <= val) Log.Error("long 小于 包裹long的val 正确");
        if (before > val + 10) Log.Error("long 大于 包裹long的val 出错类型转换错误");
        if (before <= val + 10L) Log.Error("long 小于 包裹long的val 正确");
    }
}

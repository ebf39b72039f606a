using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>
/// One kind of soldiers in an army on the battle map. The list that contains this entry sets <see cref="sourceData"/> and calls
/// <see cref="refreshInfo"/>. Values for which the entry's panel has no control are left out.
/// </summary>
public abstract class ArmyEntryInfo : GameBehaviour
{
    public XSONObject sourceData;
    public int unitPhase, unitOwn;

    [Scene("icon", Optional = true)] public Image iconImage;
    [Scene("unitName", Optional = true)] public Text unitNameText;
    [Scene("nr", Optional = true)] public Text nrText;
    [Scene(Optional = true)] public SceneObject[] stars;
    [Scene(Optional = true)] public List<CtlUnitAttribute> attributes;

    protected abstract string Key { get; }

    public override void OnEnabled() => refreshInfo();

    public virtual void refreshInfo()
    {
        (unitPhase, unitOwn) = (sourceData.Int("unitPhase"), sourceData.Int("own"));
        iconImage?.Sprite = u.getUnitImageByTypePhase(Key, unitPhase);
        unitNameText?.Value = u.getUnitShowNameByTypePhase(Key, unitPhase);
        nrText?.Value = u.getNumberText(unitOwn);
        foreach (var attribute in attributes ?? []) attribute.Show(Attribute(attribute.value));
    }

    public virtual void updateStars(int starCount) => stars?.Show(starCount);

    protected virtual string Attribute(string attrName)
    {
        if (sourceData is null) return "";
        if (sourceData.At(attrName) is null) xDebug.LogError(" 属性不存在 " + attrName);
        return sourceData.Int(attrName) is not 0 and var value ? u.getNumberText(value) : "";
    }
}

public class CtlUnitInfo : ArmyEntryInfo
{
    public string unitType;

    protected override string Key => unitType;

    public override void refreshInfo()
    {
        base.refreshInfo();
        if (sourceData.At("star") is { } star) updateStars(star.Int());
    }

    /// <summary>An attribute of the soldiers, followed by what the player's bonuses add to it.</summary>
    public virtual string getUnitAttribute(string attrName) =>
        base.Attribute(attrName) is { Length: > 0 } number ? number + u.getUnitBuff(unitType, attrName, sourceData.Int(attrName)) : "";

    protected override string Attribute(string attrName) => getUnitAttribute(attrName);
}

public class CtlSpecialInfo : ArmyEntryInfo
{
    public string unitKey;

    protected override string Key => unitKey;

    public virtual string getSpecialUnitAttribute(string attrName) => Attribute(attrName);
}

public class CtlGeneralInfo : CtlSpecialInfo;

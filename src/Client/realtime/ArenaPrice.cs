using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>What it costs to enter a war on the battle map. A mark next to each amount shows whether the player has enough. Zeros are hidden.</summary>
public class ArenaPrice : GameBehaviour
{
    [Scene] public SceneObject honorUI, moneyUI, materialUI, civResUI, free;
    [Scene("honorLimit")] public Text honorLimitText;
    [Scene("moneyLimit")] public Text moneyLimitText;
    [Scene("materialLimit")] public Text materialLimitText;
    [Scene("civResLimit")] public Text civResLimitText;
    [Scene("honorCheck")] public Image honorCheckImage;
    [Scene("moneyCheck")] public Image moneyCheckImage;
    [Scene("materialCheck")] public Image materialCheckImage;
    [Scene("civResCheck")] public Image civResCheckImage;

    /// <summary>The text style of an amount that the player can't pay.</summary>
    public string missing = "number";

    /// <param name="sign">
    /// A prefix for the amount of honor, such as a minus. It is only in the text's <see cref="Text.Value"/>. The player sees the amount without the
    /// prefix, because "-50" would look like honor that he has already lost.
    /// </param>
    public void Show(in ArenaTerms terms, string sign = "")
    {
        show(honorUI, honorLimitText, honorCheckImage, sign, terms.honor, terms.hasHonor);
        show(moneyUI, moneyLimitText, moneyCheckImage, "", terms.resource, terms.hasMoney);
        show(materialUI, materialLimitText, materialCheckImage, "", terms.resource, terms.hasMaterial);
        show(civResUI, civResLimitText, civResCheckImage, "", terms.civilizationRes, terms.hasCivilizationRes);
        free.Active = terms.isFree;
    }

    private void show(SceneObject cell, Text limit, Image check, string sign, long amount, bool met)
    {
        cell.Active = amount > 0;
        limit.Instead = u.getNumberText(amount);
        limit.Value = sign + limit.Instead;
        limit.Style = met ? "number" : missing;
        check.ShowMet(met);
    }
}

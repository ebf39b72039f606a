namespace Quorvel.Client;

/// <summary>Texts that players help to translate.</summary>
public class CtlTranslationUI : GameBehaviour
{
    public XSONObject translationList;
}

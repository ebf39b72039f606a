using Quorvel.Engine;
using SkiaSharp;

namespace Quorvel.Client;

/// <summary>One of the languages to choose from, tinted while it is the chosen one.</summary>
public class BtnChooseLng : GameBehaviour, IPointerDown
{
    private static readonly SKColorF Chosen = new(0.6f, 1, 0.65f), Other = new(1, 1, 1);

    [Scene("changeLngUI")] public CtlChangeLng ctlChangeLng;

    public string targetLng;

    public virtual void OnPointerDown(PointerEvent pointer) => selectLng();

    public virtual void selectLng() => ctlChangeLng.selectLng(targetLng);

    public override void OnFrame() => Get<Image>().Color = ctlChangeLng.choosenLng == targetLng ? Chosen : Other;
}

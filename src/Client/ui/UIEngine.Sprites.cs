using Quorvel.Engine;

namespace Quorvel.Client;

public partial class UIEngine
{
    public UIConfig config { get => field ??= new UIConfig(Stage.Sprites); set; }

    public virtual Sprite getSprite(string spriteName) => config.getSprite(spriteName);

    /// <summary>The sign that shows whether a condition is met.</summary>
    private Sprite checkSign(bool holds) => getSprite(CheckSign.Of(holds));
}

/*
 * ReadNames walks down from an object, parents before children, and looks up the names that its
 * behaviours use in the stage's sprites and theme and among the sounds. A name that isn't found is
 * added as a fault, for sprites and styles with a suggestion. Keys of texts are only passed to
 * Translate, whose result is ignored, so no fault is added for them here.
 */
namespace Quorvel.Engine;

/// <summary>Finds elements that refer to styles, pictures, sounds or texts that don't exist.</summary>
public sealed partial class ScreenCheck
{
    private void ReadNames(SceneObject item)
    {
        looked = item;
        foreach (var behaviour in item.Behaviours)
        {
            switch (behaviour)
            {
                // An empty name means that none was chosen, so it is no fault.
                case Image { SpriteName: not "" } image when stage.Sprites.Find(image.SpriteName) is null:
                    Add(item, "sprite", $"there is no sprite \"{image.SpriteName}\"{Guess.Of(image.SpriteName, stage.Sprites.Names)}");
                    break;
                case Panel panel:
                    CheckStyle(item, panel.Style);
                    break;
                case Text text:
                    CheckStyle(item, text.Style);
                    break;
                case Control control:
                    CheckStyle(item, control.Style);
                    if (control.Sound != "" && !Sound.Has(control.Sound)) Add(item, "sound", $"there is no sound \"{control.Sound}\"");
                    break;
                case Tip { Key: not "" } tip:
                    stage.Screens.Translate(tip.Key);
                    break;
                case Caption { Key: not "" } caption:
                    stage.Screens.Translate(caption.Key);
                    break;
            }
        }
        // Inactive objects are visited too, unlike in Read, so hidden parts of a screen are also
        // checked.
        for (var i = 0; i < item.Children.Count; i++) ReadNames(item.Children[i]);
    }

    private void CheckStyle(SceneObject item, string style)
    {
        if (style != "" && !stage.Theme.Has(style)) Add(item, "style", $"there is no style \"{style}\"{Guess.Of(style, stage.Theme.StyleNames)}");
    }
}

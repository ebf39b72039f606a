using System.Globalization;
using System.Xml.Linq;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The game's only scene. Its object "Root" holds the game state, the interface engine and all screens.</summary>
public static class GameScene
{
    public const string Name = "Loading";

    /// <summary>Draws the pictures of the first screen and of the city on other threads, so that they are ready when the screens are.</summary>
    public static System.Threading.Tasks.Task Prepare(Stage stage) => stage.Sprites.Prepare(
        from file in (string[])["CityView", "startUI", "City", "mainUI"]
        from image in XElement.Parse(Resources.Text($"Screens/{file}.xml")).Descendants()
        let width = ((string)image.Attribute("rect"))?.Split(' ').ElementAtOrDefault(2) ?? ((string)image.Attribute("size"))?.Split(' ')[0]
        where image.Attribute("sprite") is not null && float.TryParse(width, CultureInfo.InvariantCulture, out _)
        select ((string)image.Attribute("sprite"), float.Parse(width, CultureInfo.InvariantCulture)));

    /// <summary>Puts the game on the stage; it begins a few frames later. Calling this again starts the game over.</summary>
    public static SceneLoad Open(Stage stage)
    {
        stage.Keyboard.Filter = TextFilter.withoutEmoji;
        stage.AddScene(Name, stage.Screens.Build);
        return stage.LoadScene(Name);
    }
}

using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

[Collection(ClientTrees.Name)]
public class ScreenFilesTests
{
    /// <summary>
    /// The sizes of the window, and the languages in which each is checked. The smallest window has the least space, so it is checked in all
    /// languages. Each of the others is checked only in German, which has long words, in Arabic, which runs from right to left, or in both.
    /// </summary>
    private static readonly (int Width, int Height, string[] Languages)[] views = [(960, 640, Names.Languages), (1024, 768, ["DE", "AR"]), (1920, 1080, ["DE"]), (2560, 1080, ["AR"])];

    public ScreenFilesTests() => ScreenSources.Use();

    public static TheoryData<string> Themes => [.. Looks.Themes.Select(static theme => theme.Theme)];

    /// <summary>Opens the screens of one part of the game in all their looks. All faults are reported at once, with file and line.</summary>
    [Theory, Trait(ClientTrees.Long, ""), MemberData(nameof(Themes))]
    public void Every_screen_is_valid_in_all_its_looks(string theme)
    {
        using var client = TestClient.InCity();
        var (book, check, looks) = (new LookBook(client), new ScreenCheck(client.Stage), Looks.Themes.Single(found => found.Theme == theme).All);
        var screens = looks.Select(look => client.Stage.Screens.Find(look.Screen)).Where(screen => screen is not null).Distinct().ToList();
        foreach (var (width, height, languages) in views)
        {
            client.Stage.View.Resize(width, height);
            foreach (var language in languages)
            {
                Speak(client, language, check);
                check.LookName = "";
                // Colors are the same in all sizes and languages, so the contrast is checked only once.
                var measures = width == 960 && language == "EN";
                screens.ForEach(check.CheckNames);
                foreach (var look in looks)
                {
                    check.LookName = look.ToString();
                    try
                    {
                        book.Show(look, screen =>
                        {
                            // Moves the pointer away, because the object below it would be highlighted.
                            client.Stage.Pointer.Move(default);
                            check.Look(screen);
                            if (measures) check.CheckContrast();
                        });
                    }
                    catch (Exception exception)
                    {
                        check.Report($"the look \"{look}\" can't be shown: {exception.Message}", client.Stage.Screens.Find(look.Screen));
                    }
                }
                Assert.IsType<WatchedTexts>(client.Game.lng);
            }
        }
        // A faulty file that these screens don't use fails only the test below. But if something else is wrong here, that file may be the cause, so it is listed.
        var files = looks.Select(look => look.Screen + ".xml").Concat(screens.SelectMany(Sources)).ToHashSet();
        if (check.Faults.Except(client.Stage.Screens.Faults.Where(fault => !files.Contains(fault.File))).Any()) AssertSound(check);

        static IEnumerable<string> Sources(SceneObject item) => item.Children.SelectMany(Sources).Append(item.Source.Split(':')[0]);
    }

    [Fact]
    public void Every_screen_has_looks_and_is_opened_by_something()
    {
        using var client = TestClient.InCity();
        var (check, looks) = (new ScreenCheck(client.Stage), Looks.Themes.SelectMany(static theme => theme.All).Select(static look => look.Screen).ToHashSet());
        check.CheckReferences();
        foreach (var (name, screen) in client.Stage.Screens.All)
            if (!looks.Contains(name)) check.Report($"{name} has no look: add new(\"{name}\", \"empty\") to the looks of its part of the game in tests/Client, such as {nameof(ShopLooks)}", screen);
        foreach (var language in Names.Languages)
        {
            Speak(client, language, check);
            check.CheckNames(client.Stage.Top);
        }
        AssertSound(check);
    }

    private static void Speak(TestClient client, string language, ScreenCheck check)
    {
        client.Game.lng = new WatchedTexts(language, client.Game, check);
        client.Stage.Screens.Translate = client.Game.lng.getText;
        check.Language = language;
    }

    private static void AssertSound(ScreenCheck check)
    {
        var faults = check.Faults.OrderBy(f => f.File, StringComparer.Ordinal).ThenBy(f => f.Line).ToList();
        Assert.True(faults.Count == 0, "\n" + string.Join('\n', faults));
    }

    private sealed class WatchedTexts : LngManager
    {
        private readonly ScreenCheck check;

        public WatchedTexts(string language, DataEngine game, ScreenCheck check)
        {
            this.check = check;
            init(language, game);
        }

        public override string getText(string key)
        {
            if (!mgr.ContainsKey(key)) check.Report($"no .txt file has a text with the key \"{key}\"");
            return base.getText(key);
        }
    }
}

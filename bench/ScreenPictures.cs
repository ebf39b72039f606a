using Quorvel.Client;
using Quorvel.Engine;
using Quorvel.Tests;
using SkiaSharp;

namespace Quorvel.Bench;

/// <summary>
/// Writes pictures of the game's screens into the folder "screenshots", in the given sizes and languages. Each chosen look of a screen, such as "empty" or
/// "locked", gets a picture of its own, and another picture shows all chosen looks of a part of the game, such as the shop. Screens and sprites are
/// read straight from their files, so a change to them needs no build.
/// </summary>
static class ScreenPictures
{
    /// <summary>How many frames it takes until everything that moves has come to rest.</summary>
    private const int Frames = 15;

    /// <param name="args">
    /// Sizes such as 1920x1080, languages such as de, jp or zh-TW, and words from the names of screens, looks or parts of the game. Any of them may be left out.
    /// </param>
    public static int Write(string[] args)
    {
        var sizes = args.Where(a => char.IsDigit(a[0])).Select(a => a.Split('x').Select(int.Parse).ToArray()).DefaultIfEmpty([960, 640]).ToList();
        var languages = Languages.In(args);
        var names = args.Where(a => !char.IsDigit(a[0]) && !Languages.IsOne(a)).DefaultIfEmpty("").ToList();
        if (!Looks.Themes.Any(theme => theme.All.Any(look => IsChosen(theme, look))))
        {
            Console.Error.WriteLine($"There is no such look. Themes: {string.Join(", ", Looks.Themes.Select(theme => theme.Theme))}. New classes and looks need a build.");
            return 1;
        }
        var log = Log.Sink;
        ScreenSources.Use();
        foreach (var (language, system) in languages)
        {
            // Nothing is logged while the city opens: only the screens' faults matter here.
            Log.Sink = (_, _) => { };
            using var client = TestClient.InCity(system);
            var book = new LookBook(client);
            Log.Sink = log;
            if (language == languages[0].Name)
                foreach (var fault in client.Stage.Screens.Faults) Console.Error.WriteLine(fault);
            foreach (var size in sizes)
            {
                client.Stage.View.Resize(size[0], size[1]);
                foreach (var theme in Looks.Themes) Write(theme, $"-{size[0]}x{size[1]}-{language}");
            }

            void Write(Looks theme, string kind)
            {
                var chosen = theme.All.Where(look => IsChosen(theme, look)).ToList();
                if (chosen.Count == 0) return;
                var pictures = new List<Task<(string, SKImage)>>();
                foreach (var look in chosen)
                {
                    book.Show(look, _ =>
                    {
                        book.Pass(Frames);
                        var picture = client.Picture();
                        pictures.Add(Task.Run(() =>
                        {
                            using (picture)
                            {
                                TestClient.Save(picture, $"{look.Screen}-{look.Name}{kind}".Replace(' ', '-'));
                                return (look.ToString(), ContactSheet.Reduce(picture));
                            }
                        }));
                    });
                }
                using var sheet = ContactSheet.Draw(Task.WhenAll(pictures).Result);
                Console.WriteLine($"{TestClient.Save(sheet, theme.Theme + kind)}: {chosen.Count} looks, each also in a file of its own");
            }
        }
        return 0;

        bool IsChosen(Looks theme, Look look) => names.Exists(name => $"{theme.Theme} {look}".Contains(name, StringComparison.OrdinalIgnoreCase));
    }
}

/*
 * Publishes both programs for each requested system and packs each result into an archive. Each
 * round runs two builds through Build, whose file lists go to Notice.Of to find the packages to
 * credit, and then ProgramArchive writes the archive. All builds share one temporary folder, which
 * is deleted at the end. The first failure ends the run with exit code 1, but archives already
 * written stay.
 */
using System.Diagnostics;
using System.Runtime.InteropServices;
using System.Text.Json;
using Quorvel.Archive;

const string Help = """
    Packs Quorvel for friends who don't have .NET. For each system, it writes two
    archives to the folder "artifacts": one with the game and one with the server.
    Each contains a single program, and a notice with credits and licenses.

    Usage: dotnet run --project tools/Archive -- [SYSTEM...]

    A SYSTEM is .NET's name for a system, such as osx-x64. Without one, archives
    for win-x64, linux-x64 and osx-arm64 are made.
    """;
if (args is ["--help" or "-h", ..])
{
    Console.WriteLine(Help);
    return 0;
}
string[] systems = args.Length > 0 ? args : ["win-x64", "linux-x64", "osx-arm64"];
(string Project, string Program)[] programs = [("src/Desktop", "Quorvel"), ("src/Server", "Quorvel.Server")];

var root = AppContext.BaseDirectory;
while (!File.Exists(Path.Combine(root, "Quorvel.slnx"))) root = Path.GetDirectoryName(root) ?? throw new DirectoryNotFoundException("This program has to be inside the project's folders");
// The .NET that runs this program. The PATH may lack it.
var dotnet = Path.Combine(RuntimeEnvironment.GetRuntimeDirectory(), "..", "..", "..", OperatingSystem.IsWindows() ? "dotnet.exe" : "dotnet");
var output = Directory.CreateDirectory(Path.Combine(root, "artifacts")).FullName;
var work = Directory.CreateTempSubdirectory("quorvel-").FullName;
try
{
    foreach (var system in systems)
        foreach (var (project, program) in programs)
        {
            // The folder's name also becomes the archive's name: Quorvel.Server for win-x64 gives
            // Quorvel.Server-win-x64.zip.
            var published = Path.Combine(work, $"{program}-{system}");
            if (Build("publish", Path.Combine(root, project), "-c", "Release", "-r", system, "--self-contained", "-v", "quiet", "-o", published) is not { } files) return 1;
            // The icons come from a package that only the tool Pack uses, so the notice must name the packages of that tool, too.
            if (Build("msbuild", Path.Combine(root, "tools", "Pack"), "-t:ResolveReferences") is not { } packed) return 1;
            var notice = Notice.Of(root, [.. files, .. packed]);
            var isWindows = system.StartsWith("win", StringComparison.Ordinal);
            var archive = Path.Combine(output, Path.GetFileName(published) + (isWindows ? ".zip" : ".tar.gz"));
            if (isWindows) ProgramArchive.WriteZip(Path.Combine(published, program + ".exe"), notice, archive);
            else ProgramArchive.WriteTar(Path.Combine(published, program), notice, archive);
            Console.WriteLine(archive);
        }
    return 0;
}
catch (InvalidDataException failure)
{
    // Notice throws this exception when a package names no license or the text of its license is
    // missing, so the message alone tells the user what to add.
    Console.Error.WriteLine(failure.Message);
    return 1;
}
finally
{
    Directory.Delete(work, recursive: true);
}

// Returns the files from packages and other projects that the program needs, or null if the build failed.
List<string>? Build(params string[] what)
{
    // Each build writes to this same file, so its content has to be read before the next build
    // starts.
    var taken = Path.Combine(work, "taken.json");
    using var build = Process.Start(dotnet, [.. what, "-getItem:ReferenceCopyLocalPaths", "-getResultOutputFile:" + taken]);
    build.WaitForExit();
    // This check comes before reading, because after a failed build the file could be missing or
    // still hold the previous build's list.
    if (build.ExitCode != 0) return null;
    using var result = JsonDocument.Parse(File.ReadAllBytes(taken));
    // The paths are copied to a list here because the JSON document is disposed on return.
    return [.. result.RootElement.GetProperty("Items").GetProperty("ReferenceCopyLocalPaths").EnumerateArray().Select(static file => file.GetProperty("FullPath").GetString()!)];
}

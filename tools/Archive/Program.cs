using System.Diagnostics;
using Quorvel.Archive;

// Makes what you give to friends, in the folder "artifacts": for each system an archive with the game and one with the server. Each program is a single
// file that needs no .NET. Usage: Archive [SYSTEM...], with .NET's names for the systems.
string[] systems = args.Length > 0 ? args : ["win-x64", "linux-x64", "osx-arm64"];
(string Project, string Program)[] programs = [("src/Desktop", "Quorvel"), ("src/Server", "Quorvel.Server")];

var root = AppContext.BaseDirectory;
while (!File.Exists(Path.Combine(root, "Quorvel.slnx"))) root = Path.GetDirectoryName(root) ?? throw new DirectoryNotFoundException("This program has to be inside the project's folders");
var output = Directory.CreateDirectory(Path.Combine(root, "artifacts")).FullName;
var work = Directory.CreateTempSubdirectory("quorvel-").FullName;
try
{
    foreach (var system in systems)
        foreach (var (project, program) in programs)
        {
            var published = Path.Combine(work, $"{program}-{system}");
            using var publish = Process.Start("dotnet", ["publish", Path.Combine(root, project), "-c", "Release", "-r", system, "--self-contained", "-v", "quiet", "-o", published]);
            publish.WaitForExit();
            if (publish.ExitCode != 0) return publish.ExitCode;
            var isWindows = system.StartsWith("win", StringComparison.Ordinal);
            var archive = Path.Combine(output, Path.GetFileName(published) + (isWindows ? ".zip" : ".tar.gz"));
            if (isWindows) ProgramArchive.WriteZip(Path.Combine(published, program + ".exe"), archive);
            else ProgramArchive.WriteTar(Path.Combine(published, program), archive);
            Console.WriteLine(archive);
        }
    return 0;
}
finally
{
    Directory.Delete(work, recursive: true);
}

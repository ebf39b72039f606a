using System.Diagnostics;
using System.Reflection;

namespace Quorvel.Tests;

public class BuildTests
{
    /// <summary>The command "dotnet" tells the build where it is. Other programs that can build the game, such as some editors, don't.</summary>
    [Fact]
    public void Any_program_can_build_the_game()
    {
        using var folder = new TemporaryFolder();
        var project = Path.Combine(TestClient.ProjectFolder, "src", "Client");
        var configuration = GetType().Assembly.GetCustomAttribute<AssemblyConfigurationAttribute>().Configuration;
        using var build = Process.Start(SavingProcess.Dotnet, ["msbuild", project, "-t:Pack resources", "-p:BuildProjectReferences=false", $"-p:Configuration={configuration}",
            $"-p:PackedFolder={folder.Path}", "-p:DOTNET_HOST_PATH="]);
        build.WaitForExit();
        Assert.Equal(0, build.ExitCode);
        Assert.NotEmpty(folder.Read("Lngs/lng.json"));
    }
}

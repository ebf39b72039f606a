/*
 * Checks how the command line and the environment become Options, and how DataFolder guards the
 * folder that they name. Wrong arguments don't throw but leave a text in Fault, which is null if
 * all is well.
 */
using Quorvel.Desktop;

namespace Quorvel.Tests;

public class OptionsTests
{
    /// <summary>
    /// The lookup of environment variables is passed in, so the variables of the machine that runs
    /// the tests have no influence.
    /// </summary>
    private static Options Read(params string[] arguments) => Options.Read(arguments, name => name == "QUORVEL_DATA" ? "/from/environment" : null);

    [Fact]
    public void Arguments_take_precedence_over_the_environment()
    {
        Assert.Equal("/from/environment", Read()["data"]);
        // A value may follow as an argument of its own, even with a space in it, or after an
        // equals sign.
        var options = Read("--data", "/a b", "--server=host:12", "--no-opengl");
        Assert.Null(options.Fault);
        Assert.Equal("/a b", options["data"]);
        Assert.Equal("host:12", options["server"]);
        Assert.True(options.Has("no-opengl"));
        Assert.Null(options["language"]);
    }

    /// <summary>
    /// The fault has to name the option without its value: for "--server=host:port", the test looks
    /// for "--server".
    /// </summary>
    [Theory]
    [InlineData("--dta")]
    [InlineData("--data")]
    [InlineData("--help=yes")]
    [InlineData("data")]
    [InlineData("--server=host:port")]
    [InlineData("--ahead=4")]
    [InlineData("--ahead=-4h")]
    [InlineData("--ahead=99999d")]
    [InlineData("--ahead=h")]
    [InlineData("--ahead=")]
    public void Wrong_arguments_are_reported(string argument) => Assert.Contains(argument.Split('=')[0], Read(argument).Fault);

    [Theory]
    [InlineData("90m", 90)]
    [InlineData("4h", 240)]
    [InlineData("2d", 2880)]
    public void The_clock_can_be_set_ahead_by_minutes_hours_or_days(string text, int minutes) => Assert.Equal(TimeSpan.FromMinutes(minutes), Read("--ahead", text).Ahead);

    [Fact]
    public void The_data_folder_can_be_claimed_by_only_one_running_game_at_a_time()
    {
        using var folder = new TemporaryFolder();
        using (var first = DataFolder.Claim(folder.Path))
        {
            Assert.NotNull(first);
            // Null means that the folder is in use. Any other obstacle, such as a missing folder,
            // has to be an exception.
            Assert.Null(DataFolder.Claim(folder.Path));
        }
        // The first claim ended with its block, so the folder is free again.
        using var next = DataFolder.Claim(folder.Path);
        Assert.NotNull(next);
    }

    [Fact]
    public void A_missing_data_folder_isnt_mistaken_for_one_in_use()
    {
        using var folder = new TemporaryFolder();
        Assert.ThrowsAny<IOException>(() => DataFolder.Claim(Path.Combine(folder.Path, "missing")));
    }
}

using System.Globalization;
using System.Runtime.InteropServices;
using Quorvel.Desktop;

namespace Quorvel.Tests;

public sealed class XClicksTests
{
    /// <param name="reported">The buttons that X11 reports as pressed, with the times of the presses in milliseconds.</param>
    [Theory]
    [InlineData("left 100000, left 100000", "left 100000")]
    [InlineData("left 200000, left 200000, left 200070, left 200070", "left 200000, left 200070")]
    // The window manager is busy for so long that the player has clicked again.
    [InlineData("left 300000, left 300150, left 300000, left 300150", "left 300000, left 300150")]
    // The time begins anew after 49 days.
    [InlineData("left 4294900000, left 4294900000, left 84, left 84", "left 4294900000, left 84")]
    [InlineData("wheel 400000, wheel 400000", "wheel 400000, wheel 400000")]
    public void Each_click_counts_once_although_X11_reports_it_twice(string reported, string counted) =>
        Assert.Equal(counted, string.Join(", ", reported.Split(", ").Where(IsNew)));

    private static bool IsNew(string press)
    {
        var (report, details) = (Marshal.AllocHGlobal(56), Marshal.AllocHGlobal(60));
        try
        {
            // An event of an extension, namely a pressed button.
            Marshal.WriteInt32(report, 35);
            Marshal.WriteInt32(report, 36, 4);
            Marshal.WriteIntPtr(report, 48, details);
            Marshal.WriteInt64(details, 40, long.Parse(press.Split(' ')[1], CultureInfo.InvariantCulture));
            Marshal.WriteInt32(details, 56, press.StartsWith("left", StringComparison.Ordinal) ? 1 : 4);
            return XClicks.IsNew(report);
        }
        finally
        {
            Marshal.FreeHGlobal(report);
            Marshal.FreeHGlobal(details);
        }
    }
}

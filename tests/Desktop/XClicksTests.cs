using System.Globalization;
using System.Runtime.InteropServices;
using Quorvel.Desktop;

namespace Quorvel.Tests;

public sealed class XClicksTests
{
    /// <param name="reported">What X11 reports as pressed: the left button of the mouse or of the pointer, or the wheel, with the times in milliseconds.</param>
    [Theory]
    [InlineData("mouse 100000, pointer 100000", "mouse 100000")]
    [InlineData("mouse 200000, pointer 200000, mouse 200070, pointer 200070", "mouse 200000, mouse 200070")]
    // The window manager is busy for so long that the player has clicked again.
    [InlineData("mouse 300000, mouse 300150, pointer 300000, pointer 300150", "mouse 300000, mouse 300150")]
    // The display was busy, and reports two clicks at once.
    [InlineData("mouse 350000, mouse 350000, pointer 350000, pointer 350000", "mouse 350000, mouse 350000")]
    // The time begins anew after 49 days.
    [InlineData("mouse 4294900000, pointer 4294900000, mouse 84, pointer 84", "mouse 4294900000, mouse 84")]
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
            Marshal.WriteInt32(details, 48, press.StartsWith("pointer", StringComparison.Ordinal) ? 2 : 4);
            Marshal.WriteInt32(details, 52, 4);
            Marshal.WriteInt32(details, 56, press.StartsWith("wheel", StringComparison.Ordinal) ? 4 : 1);
            return XClicks.IsNew(report);
        }
        finally
        {
            Marshal.FreeHGlobal(report);
            Marshal.FreeHGlobal(details);
        }
    }
}

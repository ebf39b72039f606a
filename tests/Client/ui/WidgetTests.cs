using Quorvel.Client;
using Quorvel.Engine;

namespace Quorvel.Tests;

public class CountingView : LiveView
{
    public int looks;

    public override void updateUI() => looks++;
}

public class WidgetTests
{
    private readonly Stage stage = new();

    [Fact]
    public void A_live_view_looks_again_after_its_period_and_after_each_press()
    {
        var view = new SceneObject(stage, "view").Add(new CountingView { period = 1 });
        stage.Advance(Clock.FrameLength);
        var first = view.looks;
        Pass(0.5);
        Assert.Equal(first, view.looks);
        stage.Pointer.Press(new(5, 5));
        Pass(Clock.FrameLength);
        Assert.Equal(first + 1, view.looks);
        stage.Pointer.Release(new(5, 5));
        Pass(1.1);
        Assert.Equal(first + 3, view.looks);
    }

    [Fact]
    public void A_banner_is_whole_each_time_it_is_shown()
    {
        var root = new SceneObject(stage, "Root");
        root.Add<UIEngine>().Enabled = false;
        var item = new SceneObject(stage, "banner", root) { Active = false };
        var back = item.Add<Image>();
        back.Alpha = 0.8f;
        item.Add(new AnimFadeOut { obj1 = back });
        for (var time = 0; time < 2; time++)
        {
            item.Active = true;
            Pass(1);
            Assert.Equal(0.8f, back.Alpha);
            Pass(2);
            Assert.False(item.Active);
        }
    }

    private void Pass(double seconds)
    {
        for (var left = seconds; left > 1e-9; left -= Clock.FrameLength) stage.Advance(Clock.FrameLength);
    }
}

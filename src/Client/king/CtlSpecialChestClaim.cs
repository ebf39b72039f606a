using System.Globalization;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The special chest. After a countdown from 3, each tap gives one reward until the time is up.</summary>
public class CtlSpecialChestClaim : GameBehaviour, IPointerDown
{
    /// <summary>The length of the countdown before the tapping, in seconds. The pause after the tapping is just as long.</summary>
    private const float Pause = 2.99f;

    [Scene("notice")] public Text noticeText;
    [Scene("timeIndicator")] public Text timeIndicatorText;
    [Scene("specialChestClaimUI")] public QuorvelParticleSpark quorvelParticleSpark;

    /// <summary>Seconds left of each phase.</summary>
    public float prepareCountdown = Pause, clickCountdown, cdCountdown = Pause;

    /// <summary>How many seconds of tapping were left when the screen opened: fewer than usual if the game was restarted while the player was tapping.</summary>
    public int clickCountdownB;

    /// <summary>The number that is shown.</summary>
    public int countdown;

    /// <summary>Whether a tap gives a reward now.</summary>
    public bool allowClick;

    public override void OnEnabled()
    {
        noticeText.Value = i.lng.getText("SpecialClaimNotice");
        clickCountdownB = i.specialChestSeconds;
        clickCountdown = clickCountdownB - 0.01f;
        prepareCountdown = cdCountdown = Pause;
        countdown = -1;
        Allow(false);
    }

    public override void OnFrame()
    {
        var step = Stage.Clock.TrueStep;
        if (prepareCountdown > 0) Show(prepareCountdown -= step);
        else if (clickCountdown > 0)
        {
            Allow(true);
            Show(clickCountdown -= step);
        }
        else
        {
            Allow(false);
            cdCountdown -= step;
            if (cdCountdown >= 0) return;
            timeIndicatorText.Value = "";
            i.resetSpecialChestRewards();
            Object.Active = false;
        }
    }

    public virtual void OnPointerDown(PointerEvent pointer) => click();

    public virtual void click()
    {
        if (allowClick) i.claimSpecialChestRewards();
    }

    private void Allow(bool allowed) => allowClick = quorvelParticleSpark.allowClick = allowed;

    private void Show(float left)
    {
        var now = (int)MathF.Ceiling(left);
        if (now == countdown) return;
        countdown = now;
        if (allowClick) i.specialChestSeconds = now;
        timeIndicatorText.Value = allowClick && countdown == clickCountdownB ? "GO !!!" : countdown.ToString(CultureInfo.InvariantCulture);
    }
}

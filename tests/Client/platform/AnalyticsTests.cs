/*
 * Checks which events and properties the analytics log keeps. The tests call AnalyticsInf and read
 * the result from its client, which exists only after the first event or init, so Newest must not
 * be read earlier.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class AnalyticsTests
{
    private readonly AnalyticsInf notes = new() { defaultKey = "own" };

    /// <summary>
    /// Flattens the last event into one tuple, so that a single comparison covers its name and
    /// properties.
    /// </summary>
    private (string, string, string, string, long) Newest => notes.analyticsClient.newest.Last() is var (name, about)
        ? (name, about["eventCategory"].str, about["eventAction"].str, about["eventLabel"].str, about["value"].n) : default;

    [Fact]
    public void The_newest_events_are_kept_and_empty_texts_are_logged_as_0()
    {
        notes.logEvent("", null, "", long.MaxValue);
        Assert.Equal(("0", "0", "0", "0", long.MaxValue), Newest);
        for (var number = 1; number <= AnalyticsClient.Most; number++) notes.logEvent("bet", "gold", "once", number);
        // With the event above, Most + 1 have been logged. The oldest, worth long.MaxValue, has
        // dropped out, so the first is now number 1.
        Assert.Equal((AnalyticsClient.Most, 1L), (notes.analyticsClient.newest.Count, notes.analyticsClient.newest.First().Properties["value"].n));
        Assert.Equal(("bet", "bet", "gold", "once", AnalyticsClient.Most), Newest);
    }

    [Theory]
    [InlineData("", "", "own", "createDate sysLng")]
    [InlineData("theirs", "DE", "theirs", "createDate preferLng sysLng")]
    public void Properties_and_changes_of_focus_are_ignored_until_the_log_has_started(string key, string language, string started, string known)
    {
        notes.setProperty("day1", 1);
        notes.OnFocus(true);
        Assert.Null(notes.analyticsClient);
        // An empty key falls back on defaultKey, and an empty language adds no preferLng.
        notes.init(key, "player", language, "EN", "20270101");
        notes.OnFocus(false);
        Assert.Equal((started, "player", known), (notes.analyticsClient.key, notes.analyticsClient.userID, string.Join(' ', notes.analyticsClient.properties.Keys.Order())));
        Assert.Equal((AnalyticsInf.FocusEvent, AnalyticsInf.FocusEvent, "0", "0", 0), Newest);
    }
}

/*
 * Checks how SocialManager builds a post from suggested content and how it reports the outcome of
 * sharing. Both tests use its public calls alone, with no network or platform.
 */
using Quorvel.Client;

namespace Quorvel.Tests;

public sealed class SocialManagerTests
{
    private readonly SocialManager social = new();

    /// <summary>
    /// The cases in turn: qqText and androidUrl win over text and url; an empty qqText gives way to
    /// facebookText, whose "++" becomes a line break; for WeChatMoments the text replaces the
    /// title, and an unknown type becomes Auto.
    /// </summary>
    [Theory]
    [InlineData("""{"title":"T","text":"a","qqText":"b","url":"u","androidUrl":"v"}""", "", "T|b|v|Auto")]
    [InlineData("""{"title":"T","text":"a","facebookText":"one++two","qqText":"","contentType":"Image"}""", "QQ", "T|one\ntwo||Image")]
    [InlineData("""{"title":"T","text":"a","contentType":"Film"}""", "WeChatMoments", "a|a||Auto")]
    public void A_post_uses_a_suggested_text_and_link_but_nothing_from_an_earlier_post(string suggested, string platform, string post)
    {
        social.setShareContent(new XSONObject("""{"comment":"earlier"}"""), "");
        social.setShareContent(new XSONObject(suggested), platform);
        var content = social.content;
        Assert.Equal((post, null), ($"{content.title}|{content.text}|{content.url}|{content.kind}", content.comment));
    }

    [Fact]
    public void Every_outcome_ends_the_sharing_and_only_a_success_is_rewarded()
    {
        var told = "";
        social.setShareCallback(() => told += "reward ", () => told += "end ");
        foreach (var state in Enum.GetValues<ShareState>().Skip(1))
        {
            told += state + ": ";
            // A successful login leaves the sharing open, while a failed or cancelled one ends it.
            social.OnAuthResultHandler(1, state, SharePlatform.QQ, null);
            told += "| ";
            social.OnShareResultHandler(1, state, SharePlatform.QQ, BSONObject.obj);
        }
        Assert.Equal("Success: | end reward Failure: end | end Cancel: end | end ", told);
    }
}

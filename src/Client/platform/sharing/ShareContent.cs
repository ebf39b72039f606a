namespace Quorvel.Client;

public enum ShareKind { Auto, Image, Webpage, Text, Video, App }

/// <summary>Where a post is meant to go.</summary>
public enum SharePlatform { Any, Facebook, FacebookMessenger, Twitter, SinaWeibo, WeChat, WeChatMoments, QQ, QZone }

public enum ShareState { Begin, Success, Failure, Cancel }

/// <summary>A post. Fields that weren't given are null.</summary>
public class ShareContent
{
    public string title, text, imageUrl, titleUrl, site, siteUrl, url, comment;
    public ShareKind kind;

    /// <summary>The post to use on Facebook.</summary>
    public ShareContent facebook;

    /// <summary>The text, or the title if there is no text, and below it the link.</summary>
    public override string ToString() => string.Join('\n', new[] { text ?? title, url }.Where(static line => !string.IsNullOrEmpty(line)));
}

using Quorvel.Client;
using Xunit;

namespace Quorvel.Tests;

public class TreeTextTests
{
    [Theory]
    [InlineData("""{"a":1,"b":[2,3],"c":"x","d":true,"e":null}""", """{"a":1,"b":[2,3],"c":"x","d":true,"e":null}""")]
    [InlineData("[1,,2,]", "[1,2]")]
    [InlineData("[1]x", "[1]")]
    public void A_tree_prints_what_was_parsed(string text, string printed) =>
        Assert.Equal(printed, new BSONObject(text).ToString());
}

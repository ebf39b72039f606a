/*
 * Checks how Resources looks up files by name across registered folders, where a later folder
 * hides equal names in earlier ones.
 */
using Quorvel.Engine;

namespace Quorvel.Tests;

public sealed class ResourcesTests
{
    [Fact]
    public void Files_are_found_with_or_without_their_extension_and_the_folder_registered_last_wins()
    {
        using var first = new TemporaryFolder();
        using var second = new TemporaryFolder();
        // Registered folders are shared by the whole process, so a random name avoids clashes.
        var name = Guid.NewGuid().ToString("N");
        first.Write($"{name}/deep/a.json", "first");
        first.Write($"{name}/deep/b.txt", "b");
        // The byte order mark must not appear in the text.
        second.Write($"{name}/deep/a.json", "\uFEFFsecond");

        Resources.Register(first.Path);
        Resources.Register(second.Path);

        Assert.Equal("second", Resources.Text($"{name}/deep/a"));
        Assert.Equal("second", Resources.Text($"{name}/deep/a.json"));
        Assert.Equal("b"u8.ToArray(), Resources.Bytes($"{name}/deep/b"));
        Assert.Null(Resources.Text($"{name}/deep/A"));
        // A path with ".." finds nothing, even if it leads back to an existing file.
        Assert.Null(Resources.Bytes($"{name}/../{name}/deep/a"));
        Assert.Equal([$"{name}/deep/a.json", $"{name}/deep/b.txt"], Resources.In(name));
    }
}

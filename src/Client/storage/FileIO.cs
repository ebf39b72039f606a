using System.Security.Cryptography;
using System.Text;
using Quorvel.Engine;

namespace Quorvel.Client;

/// <summary>The account's files, the files packaged with the program, and the world's geography tables.</summary>
public partial class FileIO
{
    /// <summary>The prefix of the account whose files are in the data folder itself.</summary>
    public const string FirstAccount = "quorvel";

    /// <summary>The folder that holds all files of the current account.</summary>
    public static string persistentPath;

    /// <summary>
    /// The folder of the account with this prefix. The first account uses the data folder itself.
    /// Every other account has a folder inside it, which is created here if it is missing.
    /// </summary>
    public static string accountFolder(string dataFolder, string prefix)
    {
        if (prefix is "" or FirstAccount) return dataFolder;
        if (!prefix.All(letter => char.IsAsciiLetterOrDigit(letter) || letter is '-' or '_'))
            throw new ArgumentException($"\"{prefix}\" can't be the name of an account's folder", nameof(prefix));
        return Directory.CreateDirectory(Path.Combine(dataFolder, prefix)).FullName;
    }

    /// <summary>Whether a name from the server is only a file's name, without a path that leads out of the folder.</summary>
    public static bool isPlainName(string name) =>
        !string.IsNullOrEmpty(name) && name[0] != '.' && name.All(letter => !char.IsControl(letter) && !"/\\:*?\"<>|".Contains(letter));

    /// <summary>The file's whole text; empty when it is missing or can't be read.</summary>
    public static string readFromFile(string fileName)
    {
        try
        {
            return SafeFile.Patiently(() => File.ReadAllText(Path.Combine(persistentPath, fileName)));
        }
        catch (Exception)
        {
            return "";
        }
    }

    /// <summary>Replaces the file with the text and a line feed. If that fails, the old file stays and no exception is thrown.</summary>
    public static void writeStringToFile(string text, string fileName)
    {
        try
        {
            writeBinaryToFile(Encoding.UTF8.GetBytes(text + "\n"), Path.Combine(persistentPath, fileName));
        }
        catch (Exception)
        {
        }
    }

    public static void writeBinaryToFile(byte[] bytes, string path) => SafeFile.Write(path, bytes);

    public static byte[] readBinaryFromFile(string path)
    {
        using var reader = new BinaryReader(File.OpenRead(path));
        return ReadAllBytes(reader);
    }

    public static byte[] ReadAllBytes(BinaryReader reader)
    {
        using var all = new MemoryStream();
        var chunk = new byte[4096];
        for (int read; (read = reader.Read(chunk, 0, chunk.Length)) > 0;) all.Write(chunk, 0, read);
        return all.ToArray();
    }

    /// <summary>The packaged resource's text, or null when there is none.</summary>
    public static string readFromSources(string name)
    {
        var text = Resources.Text(name);
        if (text is not null) xDebug.Log("FileIO read " + name + " completed");
        return text;
    }

    /// <summary>The packaged resource's bytes, or null when there is none.</summary>
    public static byte[] readBinaryFromSources(string name)
    {
        var bytes = Resources.Bytes(name);
        if (bytes is not null) xDebug.Log("FileIO read binary from " + name + " completed");
        return bytes;
    }

    public static BSONObject getBSONFromFile(string name) => new(readFromSources(name));

    public static XSONObject getXSONFromFile(string name) => new(readFromSources(name));

    public static string getMD5(byte[] bytes) => Convert.ToHexStringLower(MD5.HashData(bytes));

    public static string getMD5(string text) => getMD5(Encoding.UTF8.GetBytes(text));
}

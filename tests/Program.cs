namespace Quorvel.Tests;

/// <summary>What this assembly does when a test starts it as a process of its own.</summary>
public static class Program
{
    public static void Main(string[] args)
    {
        if (args is [SavingProcess.Command, var folder]) SavingProcess.SaveForever(folder);
    }
}

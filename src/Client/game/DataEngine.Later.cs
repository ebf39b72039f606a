namespace Quorvel.Client;

/// <summary>What themes to come will answer. Until then nothing is gained and nothing forbidden.</summary>
public partial class DataEngine
{
    public virtual void getRTSInitData() { }
}

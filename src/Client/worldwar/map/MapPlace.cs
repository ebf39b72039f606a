using SkiaSharp;

namespace Quorvel.Client;

/// <summary>A place on the map of the world: a dot in the color of whoever holds the place, or a sign.</summary>
/// <param name="Latitude">In degrees, like the longitude.</param>
/// <param name="Name">Shown beside the dot or sign if there is enough space.</param>
/// <param name="Sign">A sprite in place of the dot, as for the player's home and his armies.</param>
/// <param name="Size">The relative size of the dot, from 1.2 for a town to 2 for the greatest cities. Signs ignore it.</param>
public sealed record MapPlace(float Latitude, float Longitude, SKColor Color, string Name = null, string Sign = null, float Size = 1);

/*
 * Walks through a recipe's tree and hands each element to the method that knows its kind. Paint
 * starts at the root, PaintSafely guards each child, and PaintOne expands a definition or tries
 * the groups, solids, details, scenery and shapes in turn; groups and definitions lead back to
 * PaintChildren. The position and the current pass are fields shared with the class's other
 * methods, so whatever changes them has to put them back.
 */
using System.Xml.Linq;
using SkiaSharp;

namespace Quorvel.Engine;

/// <summary>
/// Draws a sprite from its recipe. A faulty element is left out and reported, and the rest is drawn. This file walks through the elements;
/// the other files of this class draw shapes, solids and scenery.
/// </summary>
sealed partial class ArtPainter(SKCanvas canvas, ArtBook book, string sprite, List<string> faults)
{
    private const int DeepestDefinition = 24;

    private int depth;

    public void Paint(ArtNode root)
    {
        // Reading an attribute marks it as known. These values aren't used here, but
        // CheckAttributes would report them otherwise.
        foreach (var name in (string[])["name", "columns", "size", "bleed", "slice"]) root.Text(name);
        CheckAttributes(root);
        PaintChildren(root);
    }

    private void PaintChildren(ArtNode parent)
    {
        foreach (var child in parent.Children) PaintSafely(child);
    }

    private void PaintSafely(ArtNode node)
    {
        var saved = canvas.Save();
        // A fault skips the code that would put these fields back, such as the depth-- in
        // PaintDefinition. A new field that changes during painting belongs in both tuples.
        var before = (depth, inSpace, origin, deck, sides, below, wall, brightness);
        try
        {
            PaintOne(node);
            CheckAttributes(node);
        }
        catch (ArtFault fault)
        {
            (depth, inSpace, origin, deck, sides, below, wall, brightness) = before;
            if (pass == Pass.Solids) faults.Add($"{fault.Message} (sprite \"{sprite}\")");
        }
        canvas.RestoreToCount(saved);
    }

    private void CheckAttributes(ArtNode node)
    {
        // Only one pass reports, so that an element visited in several passes isn't listed
        // repeatedly.
        if (pass != Pass.Solids || node.Kind == "Table") return;
        foreach (var name in node.UnreadAttributes) faults.Add($"{node.Fault($"has an unknown attribute \"{name}\"").Message} (sprite \"{sprite}\")");
    }

    private void PaintOne(ArtNode node)
    {
        if (node.Kind == "Table") return;
        if (inSpace && node.Text("on") is { } names)
        {
            OnSides(node, names);
            return;
        }
        // A definition wins over a built-in kind of the same name. In the Ground pass, an element
        // that is neither a definition nor a group is passed over without a fault.
        if (book.Definitions.TryGetValue(node.Kind, out var definition)) PaintDefinition(node, definition.Xml, definition.File);
        else if (!PaintGroup(node) && pass != Pass.Ground && !PaintSolid(node) && !PaintDetail(node) && !PaintScenery(node) && !PaintShape(node)) throw node.Fault("is unknown");
    }

    /// <summary>
    /// Paints a definition. Its attributes are its parameters, and their values are the defaults. "at" and "scale" work for every definition.
    /// </summary>
    private void PaintDefinition(ArtNode use, XElement definition, string file)
    {
        if (++depth > DeepestDefinition) throw use.Fault("contains itself");
        var parameters = new Dictionary<string, string>();
        // With width="10" in the definition, a use with width="14" gets 14 and one without it gets
        // 10.
        foreach (var attribute in definition.Attributes())
            if (attribute.Name.LocalName is var name and not "name")
                parameters[name] = use.Text(name) ?? attribute.Value;
        Placed(use, () => PaintChildren(new ArtNode(definition, file, parameters)));
        depth--;
    }

    private bool PaintGroup(ArtNode node)
    {
        switch (node.Kind)
        {
            case "Group":
                Placed(node, () => PaintChildren(node));
                return true;
            case "Plot":
                // Only the Ground pass draws a plot. The other passes just read its attributes, so
                // that they count as known.
                if (pass == Pass.Ground) Plot(node);
                else if (!inSpace) throw node.Fault("must be inside a <Space>");
                else foreach (var name in (string[])["size", "color", "soft"]) node.Text(name);
                return true;
            case "Space":
                PaintSpace(node);
                return true;
            case "Repeat":
                var step = node.Numbers("step", 0, 0, 0);
                var times = node.Number("times");
                // The first copy isn't moved: a step of 5 and 3 times give 0, 5 and 10.
                for (var i = 0; i < times; i++)
                    Moved(step[0] * i, step[1] * i, step[2] * i, () => PaintChildren(node));
                return true;
            default: return false;
        }
    }
}

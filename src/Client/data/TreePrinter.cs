/*
 * Prints a tree with its own stack of open containers, so that the work can stop between elements
 * and go on in a later call. Begin writes the root and must come first: a leaf is then complete,
 * while a container is only opened. Run handles one slot of the innermost container per turn and
 * closes the container when its slots are used up. The stack and the output keep the progress
 * between calls.
 */
using System.Diagnostics;

namespace Quorvel.Client;

/// <summary>
/// Writes a tree as text. Texts and names are written unchanged, and null elements of arrays are left out. Numbers
/// that are masked in memory are written with their mask, unless <c>plain</c> is set.
/// </summary>
internal sealed class TreePrinter(TextBuffer output, bool pretty, int depth, bool hideSecrets = false, bool plain = false)
{
    private struct Level
    {
        public TreeNode Node;
        public int At;
        /// <summary>
        /// Decides whether a comma is needed. At can't tell, because skipped slots move it too.
        /// </summary>
        public bool Written;
    }

    private static readonly string[] secrets = ["password", "permKey", "memKey", "svrkey", "fileKey", "sessionKey", "sessionID"];

    private Level[] levels = [];
    private int open;

    public static TextBuffer Print(TreeNode node, bool pretty = false, int depth = 0, bool hideSecrets = false, bool plain = false)
    {
        var output = new TextBuffer();
        var printer = new TreePrinter(output, pretty, depth, hideSecrets, plain);
        printer.Begin(node);
        printer.Run();
        return output;
    }

    public void Begin(TreeNode node)
    {
        if (depth <= TreeNode.MAX_DEPTH) Write(Slot.Of(node), node);
    }

    /// <summary>Writes the rest of the tree. Returns false if the watch shows that the frame's time is used up before everything is written.</summary>
    public bool Run(Stopwatch watch = null)
    {
        while (open > 0)
        {
            ref var level = ref levels[open - 1];
            var node = level.Node;
            if (level.At >= node.count)
            {
                Close(node, level.Written);
                continue;
            }
            // At hasn't moved yet, so the next call starts with this same element.
            if (watch != null && watch.Elapsed.TotalSeconds > TreeNode.maxFrameTime) return false;

            // At and Written must change before Write, which may open a container and enlarge the
            // array: the reference would then point into the old one.
            var at = level.At++;
            ref readonly var slot = ref node.slots[at];
            var isObject = node.type == TreeNode.Type.OBJECT;
            // The array [1,null,2] becomes [1,2], but an object keeps a field that is null.
            if (slot.IsEmpty || !isObject && slot.Type == TreeNode.Type.NULL) continue;

            if (level.Written) output.Append(',');
            level.Written = true;
            if (pretty) Line(depth + open);
            if (isObject)
            {
                output.Append('"');
                output.Append(node.names[at]);
                output.Append("\":");
            }
            if (hideSecrets && isObject && Array.IndexOf(secrets, node.names[at]) >= 0) output.Append("\"***\"");
            else if (depth + open <= TreeNode.MAX_DEPTH) Write(slot, node);
        }
        return true;
    }

    private void Write(in Slot slot, TreeNode holder)
    {
        switch (slot.Type)
        {
            case TreeNode.Type.NULL:
                output.Append("null");
                break;
            case TreeNode.Type.STRING:
                output.Append('"');
                output.Append(slot.Text);
                output.Append('"');
                break;
            case TreeNode.Type.NUMBER:
                // XOR with the same key restores the number: 5 ^ 3 is 6, and 6 ^ 3 is 5. A slot
                // without a node of its own uses its holder's key.
                output.Append(plain ? slot.Stored ^ (slot.Node ?? holder).Key : slot.Stored);
                break;
            case TreeNode.Type.BOOL:
                output.Append(slot.Truth ? "true" : "false");
                break;
            // The raw text can't be copied here, since it may contain fields to hide or masked
            // numbers. It is turned into nodes, which are then written like the others.
            case TreeNode.Type.BAKED when plain || hideSecrets:
                var content = TreeCopier.Unbaked(slot.Node);
                Write(Slot.Of(content), content);
                break;
            case TreeNode.Type.BAKED:
                output.Append(slot.Text);
                break;
            default:
                Open(slot.Node);
                break;
        }
    }

    private void Open(TreeNode node)
    {
        output.Append(node.IsArray ? '[' : '{');
        if (open == levels.Length) Array.Resize(ref levels, Math.Max(8, open * 2));
        levels[open++] = new Level { Node = node };
    }

    private void Close(TreeNode node, bool written)
    {
        // The level is removed first, so that the closing bracket is indented one tab less than
        // the elements. A container with nothing written stays on one line.
        open--;
        if (pretty && written) Line(depth + open);
        output.Append(node.IsArray ? ']' : '}');
    }

    private void Line(int tabs)
    {
        output.Append('\n');
        output.Append('\t', tabs);
    }
}

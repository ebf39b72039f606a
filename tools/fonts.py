"""
Makes the fonts for Japan and Taiwan from Noto Sans CJK. They contain the characters that look different there than in China: the common
ones, and those in the game's texts. Rare characters in the texts are always included. On Debian or Ubuntu:

    apt install fonts-noto-cjk python3-fonttools
    /usr/bin/python3 tools/fonts.py
"""
import re
from pathlib import Path
from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTCollection

project = Path(__file__).resolve().parent.parent
texts = "\n".join(file.read_text("utf-8") for file in sorted(project.glob("src/Client/**/*.txt")))
options = Options(layout_features=[], drop_tables=["BASE", "DSIG", "GDEF", "GPOS", "GSUB", "VORG", "vhea", "vmtx"], hinting=False, name_IDs=["*"])

for weight in "Regular", "Bold":
    # The last number is the code of the first character that isn't common.
    for region, language, encoding, rare in ("jp", "JP", "shift_jis", 0x989F), ("tc", "TW", "big5", 0xC940):
        fonts = TTCollection(f"/usr/share/fonts/opentype/noto/NotoSansCJK-{weight}.ttc").fonts
        chinese, font = (next(font for font in fonts if font["name"].getDebugName(1) == f"Noto Sans CJK {name}") for name in ("SC", region.upper()))
        common = {letter for letter in map(chr, range(0x4E00, 0xA000)) if 0 < int.from_bytes(letter.encode(encoding, "ignore"), "big") < rare}
        used = {letter for letter in "".join(re.findall(rf"^ +(?:{language}|\*) (.*)", texts, re.MULTILINE)) if letter > "\u2E7F"}
        # All fonts of the collection share their shapes, so the same number means the same shape.
        differs = {letter for letter in common | used if font.getBestCmap()[ord(letter)] != chinese.getBestCmap()[ord(letter)]}
        subsetter = Subsetter(options)
        subsetter.populate(text="".join(differs | {letter for letter in used - common if "\u4E00" <= letter < "\uA000"}))
        subsetter.subset(font)
        font.save(project / f"src/Engine/resources/Fonts/NotoSansCJK{region}-{weight}.otf")

#!/usr/bin/env python3
"""Makes src/Game/content/fonts/guests.ttf: one bold sign for each letter that the game's other fonts lack, for players' names.

Needs fonttools, the fonts of Debian's fonts-noto-core, and NotoEmoji-Bold.ttf beside this file.
"""
import glob
import os

from fontTools import subset
from fontTools.merge import Merger
from fontTools.ttLib import TTFont
from fontTools.ttLib.scaleUpem import scale_upem

HERE = os.path.dirname(os.path.abspath(__file__))
FONTS = os.path.join(HERE, "..", "src", "Game", "content", "fonts")
NOTO = "/usr/share/fonts/truetype/noto/Noto{}-Bold.ttf"
SCRIPTS = """Sans SansArabic SansHebrew SansThai SansLao SansKhmer SansMyanmar SansDevanagari SansBengali SansTamil SansTelugu SansKannada
    SansMalayalam SansGujarati SansGurmukhi SansOriya SansSinhala SansGeorgian SansArmenian SansEthiopic SansSymbols""".split()
NAMES = {
    0: "Copyright 2012-2022 Google LLC (Noto Sans families, Noto Emoji)", 1: "Tower Guests", 2: "Bold", 4: "Tower Guests Bold",
    6: "TowerGuests-Bold", 13: "This Font Software is licensed under the SIL Open Font License, Version 1.1.", 14: "https://openfontlicense.org",
}

known = set()
for file in glob.glob(os.path.join(FONTS, "*.ttf")):
    if not file.endswith("guests.ttf"):
        known |= set(TTFont(file).getBestCmap())

parts = []
for file in [NOTO.format(script) for script in SCRIPTS] + [os.path.join(HERE, "NotoEmoji-Bold.ttf")]:
    font = TTFont(file)
    wanted = {sign for sign in font.getBestCmap() if sign > 0x7F and sign not in known}
    known |= wanted
    options = subset.Options(layout_features=[], hinting=False, glyph_names=False, notdef_outline=False, name_IDs=[])
    options.drop_tables += ["GSUB", "GPOS", "GDEF", "STAT", "fvar", "gvar", "vhea", "vmtx", "MATH"]
    cut = subset.Subsetter(options)
    cut.populate(unicodes=wanted)
    cut.subset(font)
    if font["head"].unitsPerEm != 1000:
        scale_upem(font, 1000)                  # all parts of one font have the same unit
    parts.append(f"part{len(parts)}.ttf")
    font.save(parts[-1])

whole = Merger().merge(parts)
whole["name"].names = []
for number, text in NAMES.items():
    whole["name"].setName(text, number, 3, 1, 0x409)
whole.save(os.path.join(FONTS, "guests.ttf"))
for part in parts:
    os.remove(part)

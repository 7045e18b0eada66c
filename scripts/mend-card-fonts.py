"""Adds the letters of Nigeria's languages to the faces of business cards that lack them, and names
the faces anew, as their licence wants. Run it when a font package changes:
npm install --no-save @expo-google-fonts/noto-emoji; pip install fonttools;
python3 scripts/mend-card-fonts.py"""

from pathlib import Path
from shutil import copyfile

from fontTools.otlLib.builder import buildLigatureSubstSubtable
from fontTools.pens.boundsPen import BoundsPen
from fontTools.pens.cu2quPen import Cu2QuPen
from fontTools.pens.recordingPen import DecomposingRecordingPen
from fontTools.pens.transformPen import TransformPen
from fontTools.pens.ttGlyphPen import TTGlyphPen
from fontTools.ttLib import TTFont, newTable
from fontTools.ttLib.tables import otTables

root = Path(__file__).resolve().parent.parent
packages = root / 'node_modules/@expo-google-fonts'
target = root / 'assets/card-fonts'

faces = {
    'Handwriting': ('caveat/400Regular/Caveat_400Regular', 'caveat/700Bold/Caveat_700Bold'),
    'Script': ('pacifico/400Regular/Pacifico_400Regular',),
    'Display': (
        'playfair-display-sc/400Regular/PlayfairDisplaySC_400Regular',
        'playfair-display-sc/700Bold/PlayfairDisplaySC_700Bold',
    ),
    'Sans-serif': ('share/Share_400Regular', 'share/Share_700Bold'),
    'Condensed': ('oswald/400Regular/Oswald_400Regular', 'oswald/700Bold/Oswald_700Bold'),
    'Monospaced': (
        'roboto-mono/400Regular/RobotoMono_400Regular',
        'roboto-mono/700Bold/RobotoMono_700Bold',
    ),
}

grave, acute, macron, dot_above, dot_below = '\u0300\u0301\u0304\u0307\u0323'
marks = [grave, acute, macron, dot_above, dot_below]
dotted = {'ọ': 'o', 'ẹ': 'e', 'ị': 'i', 'ụ': 'u', 'ṣ': 's'}
dotted |= {letter.upper(): base.upper() for letter, base in dotted.items()}
accented = {'ṅ': ('n', dot_above), 'ń': ('n', acute), 'ǹ': ('n', grave), 'ḿ': ('m', acute)}
accented |= {letter.upper(): (base.upper(), mark) for letter, (base, mark) in accented.items()}
# With a tone on top they have no code of their own: they are drawn for two characters in a row.
with_tone = [letter for letter in dotted if letter not in 'ṣṢ'] + list('nmNM')
lent = dict(zip('ɓɗƙƴƁƊƘƳ₦', 'bdkyBDKYN'))


class Face:
    def __init__(self, file, lender):
        self.font = TTFont(file)
        self.lender = lender
        self.glyphs = self.font.getGlyphSet()
        self.codes = self.font.getBestCmap()

    def has(self, character):
        return ord(character) in self.codes

    def outline(self, character, font=None):
        """What a character looks like, and the box around it."""
        font = font or self.font
        glyphs = font.getGlyphSet()
        name = font.getBestCmap()[ord(character)]
        pen, bounds = DecomposingRecordingPen(glyphs), BoundsPen(glyphs)
        glyphs[name].draw(pen)
        glyphs[name].draw(bounds)
        return pen, bounds.bounds, glyphs[name].width

    def scale_to(self, model):
        """How much larger this face draws than the one that lends."""
        return self.outline(model)[1][3] / self.outline(model, self.lender)[1][3]

    def add(self, name, pieces, width, character=None):
        pen = TTGlyphPen(None)
        for outline, transform in pieces:
            outline.replay(TransformPen(pen, transform))
        glyph = pen.glyph()
        self.font['glyf'][name] = glyph
        glyph.recalcBounds(self.font['glyf'])
        self.font['hmtx'][name] = (round(width), getattr(glyph, 'xMin', 0))
        if character:
            for table in self.font['cmap'].tables:
                if table.isUnicode():
                    table.cmap[ord(character)] = name
        self.codes = self.font.getBestCmap()

    def mark(self, mark):
        """The mark's outline and box: the face's own, or the lender's in this size."""
        spacing = {grave: '`', acute: '´', macron: '¯', dot_above: '.', dot_below: '.'}[mark]
        for character in (mark, spacing):
            if self.has(character):
                return self.outline(character)[:2], 1
        return self.outline(mark, self.lender)[:2], self.scale_to('x')

    def compose(self, name, base, mark, character=None):
        letter, box, width = self.outline(base)
        (outline, mark_box), scale = self.mark(mark)
        em = self.font['head'].unitsPerEm
        middle = (box[0] + box[2]) / 2
        x = middle - scale * (mark_box[0] + mark_box[2]) / 2
        gap = em * 0.06
        if mark == dot_below:
            y = min(box[1], 0) - gap - scale * mark_box[3]
        else:
            y = box[3] + gap - scale * mark_box[1]
        pieces = [(letter, (1, 0, 0, 1, 0, 0)), (outline, (scale, 0, 0, scale, x, y))]
        self.add(name, pieces, width, character)

    def lend(self, character, base):
        """Brings the lender's letter to the height and width that its plain letter has here."""
        is_small_capital = base.islower() and self.outline('b')[1][3] < self.outline('x')[1][3] * 1.1
        given, model = (character.upper(), base.upper()) if is_small_capital else (character, base)
        outline, _, width = self.outline(given, self.lender)
        _, box, own_width = self.outline(base)
        _, lent_box, lent_width = self.outline(model, self.lender)
        height = 'x' if model.islower() else 'H'
        tall = self.outline(height.lower() if is_small_capital else height)[1][3]
        tall /= self.outline(height, self.lender)[1][3]
        wide = min(tall, (box[2] - box[0]) / (lent_box[2] - lent_box[0]))
        x = box[0] - lent_box[0] * wide
        room = own_width + (width - lent_width) * wide
        if self.outline('i')[2] == self.outline('m')[2]:
            wide *= own_width / room
            room = own_width
        name = f'uni{ord(character):04X}'
        self.add(name, [(outline, (wide, 0, 0, tall, x, 0))], room, character)

    def mend(self):
        for letter, base in dotted.items():
            if not self.has(letter):
                self.compose(f'uni{ord(letter):04X}', base, dot_below, letter)
        for letter, (base, mark) in accented.items():
            if not self.has(letter):
                self.compose(f'uni{ord(letter):04X}', base, mark, letter)
        for character, base in lent.items():
            if not self.has(character):
                self.lend(character, base)
        ligatures = {}
        for letter in with_tone:
            for tone in (grave, acute, macron):
                name = f'uni{ord(letter):04X}{ord(tone):04X}'
                self.compose(name, letter, tone)
                ligatures[letter, tone] = name
        # Alone they stand over nothing, but a face without them leaves the whole word to another.
        for mark in marks:
            if not self.has(mark):
                (outline, box), scale = self.mark(mark)
                middle = self.outline('o')[2] / 2 + scale * (box[0] + box[2]) / 2
                y = (
                    -self.font['head'].unitsPerEm * 0.06 - scale * box[3]
                    if mark == dot_below
                    else self.outline('x')[1][3] + self.font['head'].unitsPerEm * 0.06 - scale * box[1]
                )
                self.add(f'uni{ord(mark):04X}', [(outline, (scale, 0, 0, scale, -middle, y))], 0, mark)
        self.replace_pairs(
            {tuple(self.codes[ord(each)] for each in pair): name for pair, name in ligatures.items()}
        )

    def replace_pairs(self, pairs):
        """Puts the new letters in the place of a letter and its tone, before anything else."""
        if 'GSUB' not in self.font:
            self.font['GSUB'] = newTable('GSUB')
            table = self.font['GSUB'].table = otTables.GSUB()
            table.Version = 0x00010000
            table.ScriptList, table.FeatureList = otTables.ScriptList(), otTables.FeatureList()
            table.LookupList = otTables.LookupList()
            table.ScriptList.ScriptRecord = []
            table.FeatureList.FeatureRecord, table.LookupList.Lookup = [], []
        table = self.font['GSUB'].table
        lookup = otTables.Lookup()
        lookup.LookupType, lookup.LookupFlag = 4, 0
        lookup.SubTable = [buildLigatureSubstSubtable(pairs)]
        lookup.SubTableCount = 1
        table.LookupList.Lookup.append(lookup)
        feature = otTables.FeatureRecord()
        feature.FeatureTag, feature.Feature = 'ccmp', otTables.Feature()
        feature.Feature.FeatureParams = None
        feature.Feature.LookupListIndex = [len(table.LookupList.Lookup) - 1]
        table.FeatureList.FeatureRecord.append(feature)
        place = len(table.FeatureList.FeatureRecord) - 1
        scripts = table.ScriptList.ScriptRecord
        if not scripts:
            record = otTables.ScriptRecord()
            record.ScriptTag, record.Script = 'DFLT', otTables.Script()
            record.Script.DefaultLangSys, record.Script.LangSysRecord = otTables.DefaultLangSys(), []
            record.Script.DefaultLangSys.ReqFeatureIndex = 0xFFFF
            record.Script.DefaultLangSys.FeatureIndex = []
            scripts.append(record)
        records = table.FeatureList.FeatureRecord
        for record in scripts:
            languages = [each.LangSys for each in record.Script.LangSysRecord]
            for language in filter(None, [record.Script.DefaultLangSys, *languages]):
                # Of two features with one name only the first counts.
                own = [each for each in language.FeatureIndex if records[each].FeatureTag == 'ccmp']
                if not own:
                    language.FeatureIndex.append(place)
                for each in own:
                    places = records[each].Feature.LookupListIndex
                    if len(table.LookupList.Lookup) - 1 not in places:
                        places.append(len(table.LookupList.Lookup) - 1)

    def rename(self, family, style):
        names = self.font['name']
        names.names = [each for each in names.names if each.nameID in (0, 13, 14)]
        postscript = f'{family}-{style}'.replace(' ', '')
        for place, text in {1: family, 2: style, 3: postscript, 4: f'{family} {style}', 6: postscript}.items():
            names.setName(text, place, 3, 1, 0x409)


usual = {'Regular': '400Regular', 'Bold': '700Bold'}
# Letters that are made narrow get thinner, too.
lenders = {
    ('Script', 'Regular'): '700Bold',
    ('Sans-serif', 'Regular'): '500Medium',
    ('Sans-serif', 'Bold'): '800ExtraBold',
    ('Condensed', 'Regular'): '700Bold',
    ('Condensed', 'Bold'): '900Black',
}


def lender(weight):
    return packages / f'noto-sans/{weight}/NotoSans_{weight}.ttf'


target.mkdir(parents=True, exist_ok=True)
copyrights = []
for category, files in faces.items():
    for file, style in zip(files, ('Regular', 'Bold')):
        weight = lenders.get((category, style), usual[style])
        face = Face(packages / f'{file}.ttf', TTFont(lender(weight)))
        face.mend()
        face.rename(f'Orvanta {category}', style)
        face.font.save(target / f'{category.lower()}-{style.lower()}.ttf')
    copyrights.append(face.font['name'].getDebugName(0))

copyfile(packages / 'noto-emoji/400Regular/NotoEmoji_400Regular.ttf', target / 'emoji.ttf')
copyrights.append('Copyright 2013 Google LLC (Noto Emoji)')

licence = (packages / 'noto-sans/LICENSE_FONT').read_text().split('\n')
notices = '\n'.join([*copyrights, licence[0].strip()])
(target / 'LICENSE.txt').write_text('\n'.join([notices, *licence[1:]]))

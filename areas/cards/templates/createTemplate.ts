/*
 * Builds a complete card document from a template's id and somebody's details. It starts from a
 * blank document, looks up the palette and the layout, and turns each placed item of the layout
 * into one or two elements, first the backdrop and then the side's own items. When a side has all
 * its elements, its texts are fitted, because their room depends on what stands beside them. The
 * document is changed in place throughout and handed out only at the end.
 */
import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import { cardSides } from '@/contract/cards/document';
import { BCG_SAMPLE_CONTACT } from '@/contract/cards/sampleContact';
import { addElement, createBlankDocument, type NewElement } from './blankDocument';
import {
  BCG_TEMPLATE_PALETTES,
  type BcgTemplateContact,
  layoutOfTemplate,
  type Palette,
  type TemplateId,
  templateOf,
} from './catalogue';
import { fitTexts } from './fitTexts';
import { layouts, type Placed } from './layouts';

/**
 * addElement appends twelve digits: the front counts from 1, the back from 101. So ids are unique
 * within a card but the same in every card built from one template.
 */
const idStart = 'bc030000-0000-4030-8030-';

/** A new card with both sides, filled with the details that are given and samples for the others. */
export function createBcgTemplate(
  id: TemplateId = 'signature-navy',
  contact: Partial<BcgTemplateContact> = {},
): BcgCardDocument {
  const document = createBlankDocument();
  // The details are not used here, and the title stays that of the blank document.
  if (id === 'blank') return document;
  const palette = BCG_TEMPLATE_PALETTES[id];
  // The types rule this out, but an id that comes from stored or received data may still be
  // unknown when the code runs.
  if (!palette) throw new Error('There is no such card template.');
  const layout = layouts[layoutOfTemplate[id]];
  // Only details that are left out take the sample. An empty string counts as given and stays
  // empty.
  const details = { ...BCG_SAMPLE_CONTACT, ...contact };
  // The monogram comes from the merged details, so without a name it is that of the sample name.
  const filling: Filling = {
    palette,
    contents: { ...details, monogram: monogramOf(details.name) },
    nameFont: id === 'minimalist-paper' ? 'serif' : 'Share',
  };
  for (const side of cardSides) {
    // Merged into the face, not put in its place: the layers and the element list of the blank
    // face must survive for addElement.
    Object.assign(document.faces[side], {
      background: palette.bg,
      accentColor: palette.accent,
      backgroundDesign: {
        type: 'linear',
        angle: layout.angle,
        stops: [
          { color: palette.bg, offset: 0, opacity: 1 },
          { color: palette.mid, offset: 0.64, opacity: 1 },
          { color: palette.end, offset: 1, opacity: 1 },
        ],
      },
      ...(layout.pattern && { patternDesign: { ...layout.pattern, color: palette.secondary } }),
    });
    const rooms = new Map<string, number>();
    // Later elements lie on top, so the backdrop has to come first or it would cover the words.
    for (const placed of [...layout.backdrop, ...layout[side]]) {
      place(document, side, placed, filling);
      // A contact line adds its icon and then its text, so the last element is the text, and the
      // room belongs to that one.
      const added = document.faces[side].elements.at(-1);
      if (added && 'room' in placed && placed.room) rooms.set(added.id, placed.room);
    }
    fitTexts(document, side, rooms);
  }
  document.title = `${templateOf(id).name} — My Business Card`;
  return document;
}

interface Filling {
  palette: Palette;
  contents: BcgTemplateContact & { monogram: string };
  nameFont: string;
}

function place(document: BcgCardDocument, side: CardSide, placed: Placed, filling: Filling): void {
  for (const element of elementsOf(placed, filling)) addElement(document, side, idStart, element);
}

/**
 * The icon is asked for first, because a contact line has a content as well and would otherwise
 * pass for a plain text.
 */
function elementsOf(placed: Placed, { palette, contents, nameFont }: Filling): NewElement[] {
  if ('icon' in placed) {
    const { icon, content, x, y, textX } = placed;
    const color = palette.secondary;
    // Spaces alone count as empty. The icon is hidden, not left out, so the numbering of the
    // elements doesn't depend on the details.
    const isEmpty = !contents[content].trim();
    return [
      {
        kind: 'shape',
        shape: icon,
        x,
        y,
        width: 34,
        height: 34,
        fill: color,
        iconColor: color,
        // Beside nothing it would only puzzle.
        ...(isEmpty && { visible: false }),
      },
      ...elementsOf(
        {
          content,
          x: textX,
          y: y + 27,
          size: 27,
          color: 'ink',
          font: 'Share',
          isBold: false,
        },
        { palette, contents, nameFont },
      ),
    ];
  }
  if ('content' in placed) {
    const { content, x, y, size, color, font, isBold, align } = placed;
    return [
      {
        kind: 'text',
        text: contents[content],
        x,
        y,
        fontSize: size,
        color: palette[color],
        fontFamily: font === 'name' ? nameFont : font,
        fontWeight: isBold ? 'bold' : 'normal',
        ...(align && { textAlign: align }),
      },
    ];
  }
  const [x, y, width, height] = placed.box;
  // Without a border both are undefined, and the element gets no stroke at all.
  const [stroke, strokeWidth] = placed.border ?? [];
  return [
    {
      kind: 'shape',
      shape: placed.shape,
      x,
      y,
      width,
      height,
      fill: palette[placed.fill],
      ...(stroke && { stroke: palette[stroke], strokeWidth }),
    },
  ];
}

/** The first letters of the first two words. */
function monogramOf(name: string): string {
  // Trimming first keeps a leading space from counting as a word: "  ada  ngozi okafor " gives
  // "ada" and "ngozi", so "AN". Spreading a word takes its first whole character, even one that
  // fills two UTF-16 units. A blank name leaves one empty word and ends as "BC".
  const words = name.trim().split(/\s+/).slice(0, 2);
  return words.map((word) => [...word][0]?.toUpperCase() ?? '').join('') || 'BC';
}

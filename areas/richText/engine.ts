/*
 * Translates rich documents between the stored form and that of the editing engine, which names
 * some nodes differently and gathers font, size, colour and line height in one `textStyle` mark.
 * Both directions walk the tree recursively and read the same tables of names and styles, so a new
 * pair belongs in those tables alone. Normalising stands at the stored side: before the walk to
 * the engine, and after the walk back. What the walk itself does not recognise is therefore handed
 * on unchanged and judged there.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { EMPTY_ORVANTA_RICH_DOCUMENT, normalizeOrvantaRichDocument } from './document/document';
import { fontNameOf, ORVANTA_FONT_CATALOG } from './document/fonts';
import { cleanMarks } from './document/marks';
import type { OrvantaRichDocument, OrvantaRichMark, OrvantaRichNode } from './document/records';

/** A document as the editing engine holds it. */
export interface EngineNode {
  type: string;
  text?: string;
  marks?: EngineMark[];
  attrs?: Fields;
  content?: EngineNode[];
}

interface EngineMark {
  type: string;
  attrs?: Fields;
}

/** Nodes that have another name in the engine. */
const engineNames: [stored: string, engine: string][] = [
  ['bullet_list', 'bulletList'],
  ['ordered_list', 'orderedList'],
  ['list_item', 'listItem'],
  ['code_block', 'codeBlock'],
  ['table_row', 'tableRow'],
  ['table_cell', 'tableCell'],
  ['table_header', 'tableHeader'],
  ['page_break', 'pageBreak'],
  ['horizontal_rule', 'horizontalRule'],
  ['hard_break', 'hardBreak'],
  ['inline_image', 'orvantaImage'],
];
const engineNameOf = new Map(engineNames);
const storedNameOf = new Map(engineNames.map(([stored, engine]) => [engine, stored]));

/**
 * The engine knows fonts by name, the stored form by id: "Lora" leads to `orvanta_serif`.
 */
const fontIdOf = new Map(ORVANTA_FONT_CATALOG.map(({ id, name }) => [name, id]));

/** Marks that the engine keeps as attributes of one `textStyle`. Each has a single attribute. */
const styles = [
  { inEngine: 'fontFamily', type: 'font_family', attribute: 'fontId' },
  { inEngine: 'fontSize', type: 'font_size', attribute: 'value' },
  { inEngine: 'color', type: 'text_color', attribute: 'color' },
  { inEngine: 'lineHeight', type: 'line_height', attribute: 'value' },
];

const defaultHighlight = '#FFD54F';

/**
 * Used in both directions, so a highlight without a colour gets the same default whichever way it
 * goes.
 */
const highlight = (color: unknown) => ({
  type: 'highlight',
  attrs: { color: color || defaultHighlight },
});

/**
 * One engine mark may become several stored ones or none, hence `flatMap`: a `textStyle` with a
 * font and a size gives two, an empty one gives nothing. Marks of other types pass through as they
 * are, until `cleanMarks` decides about them.
 */
export function marksToOrvanta(marks: readonly unknown[]): OrvantaRichMark[] {
  const stored = marks.flatMap((mark): unknown[] => {
    const { type, attrs } = fieldsOf(mark);
    const given = fieldsOf(attrs);
    if (type === 'highlight') return [highlight(given.color)];
    if (type !== 'textStyle') return [{ type, attrs }];
    return styles
      .filter(({ inEngine }) => given[inEngine])
      .map(({ inEngine, type, attribute }) => {
        const value = given[inEngine];
        const font = inEngine === 'fontFamily' && fontIdOf.get(String(value));
        // `font` is false for the other styles and undefined for a font outside the catalogue; in
        // both cases the value itself is kept.
        return { type, attrs: { [attribute]: font || value } };
      });
  });
  return cleanMarks(stored);
}

export function marksToEngine(marks: readonly OrvantaRichMark[]): EngineMark[] {
  // Shared by the styles of the whole list, so where a type occurs twice the later mark overwrites
  // the earlier.
  const textStyle: Fields = {};
  const others: EngineMark[] = [];
  for (const mark of marks) {
    const attrs: Fields = 'attrs' in mark ? mark.attrs : {};
    const style = styles.find(({ type }) => type === mark.type);
    if (style) {
      const value = attrs[style.attribute];
      // Font ids become names here. Other values, such as a line height of "1.5", are no key of
      // this map and stay as they are.
      textStyle[style.inEngine] = fontNameOf.get(value) ?? value;
    } else if (mark.type === 'highlight') others.push(highlight(attrs.color));
    else others.push({ ...mark });
  }
  // Without this check, text without style would carry an empty `textStyle`.
  const isStyled = Object.keys(textStyle).length > 0;
  return isStyled ? [...others, { type: 'textStyle', attrs: textStyle }] : others;
}

function nodeToStored(value: unknown): Fields {
  const { type = 'paragraph', text, marks, attrs, content } = fieldsOf(value);
  // Names without a pair stay, and so do names that are already in the stored form. The width
  // below is thus filled in for `orvantaImage` and `inline_image` alike.
  const storedType = storedNameOf.get(String(type)) ?? type;
  const given = fieldsOf(attrs);
  return {
    type: storedType,
    text,
    marks: Array.isArray(marks) ? marksToOrvanta(marks) : undefined,
    // The engine gives 0 or nothing for a picture of the default width.
    attrs: storedType === 'inline_image' ? { ...given, width: given.width || 180 } : given,
    content: Array.isArray(content) ? content.map(nodeToStored) : undefined,
  };
}

/**
 * Leaves absent fields out altogether instead of setting them to undefined, and treats an empty
 * list of marks as absent. An empty text is kept, since it is compared with undefined.
 */
function nodeToEngine({ type, text, marks, attrs, content }: OrvantaRichNode): EngineNode {
  return {
    type: engineNameOf.get(type) ?? type,
    ...(text !== undefined && { text }),
    ...(marks?.length && { marks: marksToEngine(marks) }),
    ...(attrs && { attrs: { ...attrs } }),
    ...(content && { content: content.map(nodeToEngine) }),
  };
}

/** The editor's document in the stored form. Its pictures may still be files of this phone. */
export function engineToOrvantaDocument(document: unknown): OrvantaRichDocument {
  // Only the content is taken from the root: whatever type the editor reports for it, the result
  // is a `doc`.
  const { content } = nodeToStored(document ?? EMPTY_ORVANTA_RICH_DOCUMENT);
  return normalizeOrvantaRichDocument({ type: 'doc', content }, { allowLocalMedia: true });
}

/** What the editor opens. */
export const orvantaToEngineDocument = (document: unknown): EngineNode =>
  nodeToEngine(normalizeOrvantaRichDocument(document, { allowLocalMedia: true }));

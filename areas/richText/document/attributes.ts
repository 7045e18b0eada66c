/*
 * Holds one rule for each type of node, which picks the known attributes out of whatever a
 * document brings and puts them into range. The normalizer looks a rule up by type and calls it
 * with the node's attributes. A rule returns undefined for an attribute to leave out, which the
 * normalizer then removes, and null to drop the whole node.
 */
import { type Fields, firstOf } from '@/base/fields';
import {
  alignments,
  borderStyles,
  type OrvantaRichNodeType,
  type RichAttributes,
  type RichBlockAttributes,
  type RichCellAttributes,
  type RichImageAttributes,
  wraps,
} from './records';
import { cleanColor, cleanNumber, cleanString, oneOf, safeUrl } from './values';

/** Picks the valid attributes of a node; null drops the node. */
type AttributeRule = (incoming: Fields, allowsLocal: boolean) => RichAttributes | null;

/**
 * Keeps documents short: an indent of 0 or a colspan of 1 isn't written at all.
 */
const omitDefault = (defaultValue: number, value: number) =>
  value === defaultValue ? undefined : value;

const spacing = (value: unknown) => omitDefault(0, cleanNumber(value, 0, 48, 0));

const blockAttributes = (incoming: Fields): RichBlockAttributes => ({
  textAlign: oneOf(alignments, firstOf(incoming, 'textAlign', 'align')),
  indent: omitDefault(0, cleanNumber(incoming.indent, 0, 6, 0)),
  paragraphSpacing: spacing(incoming.paragraphSpacing),
  paragraphSpacingBefore: spacing(incoming.paragraphSpacingBefore),
  paragraphSpacingAfter: spacing(incoming.paragraphSpacingAfter),
});

/**
 * Unlike the indent, the level is kept even at its default: a heading without one gets level 2.
 */
const headingAttributes = (incoming: Fields): RichBlockAttributes => ({
  level: cleanNumber(incoming.level, 1, 6, 2),
  ...blockAttributes(incoming),
});

function columnWidths(value: unknown): number[] | undefined {
  if (!Array.isArray(value)) return undefined;
  // Cut to eight entries before any is checked. A width that is no number becomes null, as there
  // is no fallback, and is filtered out: [100, 'x', 2000] gives [100, 1000].
  const widths = value.slice(0, 8).map((width: unknown) => cleanNumber(width, 24, 1000));
  return widths.filter((width) => width !== null);
}

/**
 * A colspan of 20 becomes 8, and one of 1 is left out. A minHeight of 'auto' has no fallback, so
 * its null is turned into undefined and removed.
 */
const cellAttributes = (incoming: Fields): RichCellAttributes => ({
  colspan: omitDefault(1, cleanNumber(incoming.colspan, 1, 8, 1)),
  rowspan: omitDefault(1, cleanNumber(incoming.rowspan, 1, 12, 1)),
  colwidth: columnWidths(incoming.colwidth),
  backgroundColor: cleanColor(incoming.backgroundColor),
  borderColor: cleanColor(incoming.borderColor),
  borderStyle: oneOf(borderStyles, incoming.borderStyle),
  minHeight: cleanNumber(incoming.minHeight, 28, 240) ?? undefined,
});

/** Null, which drops the picture, where its address may not be used here. */
function imageAttributes(incoming: Fields, allowsLocal: boolean): RichImageAttributes | null {
  const ownSrc = safeUrl(incoming.src, allowsLocal);
  // Checked without allowsLocal, so a file of this phone never counts as the shared address, not
  // even in a draft.
  const sharedUrl = safeUrl(firstOf(incoming, 'mediaUrl', 'media_url'));
  const src = ownSrc ?? sharedUrl;
  if (!src) return null;
  // With a web address as src alone, mediaUrl repeats it; with a local src alone, mediaUrl is
  // empty. A null height is kept apart because cleanNumber would raise it to 32.
  return {
    src,
    mediaUrl: sharedUrl ?? (/^https?:/i.test(src) ? src : ''),
    mediaId: cleanString(incoming.mediaId, 300) || null,
    storagePath: cleanString(firstOf(incoming, 'storagePath', 'storage_path'), 1000) || null,
    mimeType:
      cleanString(firstOf(incoming, 'mimeType', 'mime_type'), 160) || 'application/octet-stream',
    encrypted: incoming.encrypted === true,
    width: cleanNumber(incoming.width, 48, 720, 180),
    height: incoming.height === null ? null : cleanNumber(incoming.height, 32, 1440),
    wrap: oneOf(wraps, incoming.wrap) ?? 'inline',
    align: oneOf(alignments, incoming.align) ?? 'left',
    caption: cleanString(incoming.caption, 2000),
    alt: cleanString(incoming.alt, 500),
    title: cleanString(incoming.title, 500),
  };
}

/**
 * An empty object keeps the node without attributes, where null would drop it.
 */
const none: AttributeRule = () => ({});

const rules: Record<OrvantaRichNodeType, AttributeRule> = {
  doc: none,
  paragraph: blockAttributes,
  heading: headingAttributes,
  blockquote: blockAttributes,
  code_block: blockAttributes,
  bullet_list: none,
  ordered_list: none,
  list_item: none,
  table: none,
  table_row: none,
  table_cell: cellAttributes,
  table_header: cellAttributes,
  inline_image: imageAttributes,
  text: none,
  hard_break: none,
  horizontal_rule: none,
  page_break: none,
};

/** A map, not an object: a document from outside may name the type "constructor". */
export const attributeRules = new Map<unknown, AttributeRule>(Object.entries(rules));

/*
 * Cleans the marks of a text node that came from outside: `cleanMarks` reads each mark's type,
 * looks up the rule for it and rebuilds the mark from what the rule returns. Input attributes are
 * never copied wholesale, so one that no rule names is lost. A rule returns null when the mark
 * means nothing without its value, as with a link, while sizes and line heights fall back to a
 * default.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { ORVANTA_FONT_CATALOG } from './fonts';
import type { OrvantaRichMark } from './records';
import { cleanColor, cleanNumber, cleanString, safeUrl } from './values';

type MarkType = OrvantaRichMark['type'];

/** Picks the valid attributes of a mark; null drops the mark. */
type MarkRule = (attrs: Fields) => Fields | null;

const fontIds = new Set(ORVANTA_FONT_CATALOG.map(({ id }) => id));

/**
 * The empty object is truthy, so the mark stays; null would drop it.
 */
const plain: MarkRule = () => ({});

const colored: MarkRule = ({ color }) => {
  const kept = cleanColor(color);
  return kept ? { color: kept } : null;
};

const rules: Record<MarkType, MarkRule> = {
  bold: plain,
  italic: plain,
  underline: plain,
  strike: plain,
  superscript: plain,
  subscript: plain,
  font_family: ({ fontId }) => (fontIds.has(fontId as string) ? { fontId } : null),
  font_size: ({ value }) => {
    // "18px" is read as 18, "100px" ends as "72px", and a text without a number gives NaN and so
    // "14px".
    const size = parseFloat(cleanString(value, 16));
    return { value: `${cleanNumber(size, 8, 72, 14)}px` };
  },
  text_color: colored,
  highlight: colored,
  link: ({ href }) => {
    const address = safeUrl(href);
    return address ? { href: address } : null;
  },
  // A missing value gives "1.2", but null counts as 0 and is raised to "0.8".
  line_height: ({ value }) => ({ value: String(cleanNumber(value, 0.8, 3, 1.2)) }),
};

// A map, not an object: a document from outside may name the type "constructor".
const ruleByType = new Map<unknown, MarkRule>(Object.entries(rules));

/** Drops unknown marks and unknown attributes. */
export function cleanMarks(marks: readonly unknown[]): OrvantaRichMark[] {
  return marks.flatMap((mark) => {
    const { type, attrs } = fieldsOf(mark);
    // An unknown type yields undefined, which the next line drops just as it drops a rule's null.
    const kept = ruleByType.get(type)?.(fieldsOf(attrs));
    if (!kept) return [];
    return [(Object.keys(kept).length ? { type, attrs: kept } : { type }) as OrvantaRichMark];
  });
}

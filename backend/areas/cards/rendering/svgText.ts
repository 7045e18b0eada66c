/*
 * Writes a tree of drawing nodes as SVG text, each node before its children, with names hyphenated
 * and all values escaped.
 */
import type { SvgNode } from '../../../../contract/cards/drawing/svgNode';

/** All others are written with hyphens. */
const namedInOneWord = new Set([
  'gradientUnits',
  'patternUnits',
  'preserveAspectRatio',
  'startOffset',
  'stdDeviation',
  'viewBox',
]);

/**
 * So fontSize becomes font-size, while viewBox stays.
 */
const nameOf = (name: string) =>
  namedInOneWord.has(name) ? name : name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);

const entities: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' };
/** What no XML may hold, escaped or not. */
const forbidden = /[\u0000-\u0008\u000b\u000c\u000e-\u001f\ufffe\uffff]/g;

/**
 * The four characters are replaced in a single pass, since a second one would escape the & of a
 * new entity again.
 */
const escapeText = (text: string) =>
  text
    .replace(/[\ud800-\udbff](?![\udc00-\udfff])|(?<![\ud800-\udbff])[\udc00-\udfff]/g, '')
    .replace(forbidden, '')
    .replace(/[&<>"]/g, (character) => entities[character] ?? '');

/** Writes a drawing as SVG text. */
export function svgToText({ tag, attributes, children, text = '' }: SvgNode): string {
  // Only undefined leaves an attribute out; 0 and an empty string are written.
  const written = Object.entries(attributes)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => ` ${nameOf(name)}="${escapeText(String(value))}"`);
  return `<${tag}${written.join('')}>${escapeText(text)}${children.map(svgToText).join('')}</${tag}>`;
}

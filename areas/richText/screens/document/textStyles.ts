import type { TextStyle } from 'react-native';

import { fontNameOf } from '../../document/fonts';
import type { OrvantaRichMark, OrvantaRichNode } from '../../document/records';
import { linkMarkTarget } from '../../links';
import { legibleOn, wordsOn } from './legibleColor';

const usualSize = 16;
const compactSize = 14;
const indentWidth = 18;

/** How the words of a block stand, before their own marks. Cells of tables are compact. */
export function blockTextStyle({ type, attrs = {} }: OrvantaRichNode, isCompact = false) {
  const isHeading = type === 'heading';
  const plainSize = isCompact ? compactSize : usualSize;
  const fontSize = isHeading ? Math.max(18, 30 - 2 * ((attrs.level || 2) - 1)) : plainSize;
  return {
    fontSize,
    lineHeight: Math.round(fontSize * 1.32),
    fontWeight: isHeading ? '700' : '400',
    textAlign: attrs.textAlign,
    marginTop: attrs.paragraphSpacingBefore || attrs.paragraphSpacing || 0,
    marginBottom: attrs.paragraphSpacingAfter || attrs.paragraphSpacing || 0,
    paddingLeft: (attrs.indent ?? 0) * indentWidth,
  } satisfies TextStyle;
}

/** What the words lie on, with the colours that belong to it, and the fonts that are at hand. */
export interface Surface {
  background: string;
  text: string;
  link: string;
  fonts: ReadonlySet<string>;
}

interface MarkedLook {
  style: TextStyle;
  /** Where the whole run leads. */
  target?: string;
}

/** The look of a run of text. Later marks go over earlier ones. */
export function markStyle(marks: readonly OrvantaRichMark[], surface: Surface): MarkedLook {
  const style: TextStyle = {};
  const lines = new Set<'underline' | 'line-through'>();
  let target: string | undefined;
  for (const mark of marks) {
    const size = style.fontSize ?? usualSize;
    switch (mark.type) {
      case 'bold':
        style.fontWeight = '700';
        break;
      case 'italic':
        style.fontStyle = 'italic';
        break;
      case 'underline':
        lines.add('underline');
        break;
      case 'strike':
        lines.add('line-through');
        break;
      case 'superscript':
      case 'subscript':
        style.fontSize = Math.max(8, Math.round(size * 0.72));
        break;
      case 'font_family': {
        const name = fontNameOf.get(mark.attrs.fontId);
        if (name && surface.fonts.has(name)) style.fontFamily = name;
        break;
      }
      case 'font_size':
        style.fontSize = parseFloat(mark.attrs.value);
        // A large word must not run into the line above it.
        style.lineHeight ??= Math.round(style.fontSize * 1.32);
        break;
      case 'line_height':
        style.lineHeight = Math.round(Math.max(size, size * Number(mark.attrs.value)));
        break;
      case 'text_color':
        style.color = mark.attrs.color;
        break;
      case 'highlight':
        style.backgroundColor = mark.attrs.color;
        break;
      case 'link':
        lines.add('underline');
        style.color = surface.link;
        target = linkMarkTarget(mark.attrs.href);
        break;
    }
  }
  if (lines.size) {
    style.textDecorationLine = lines.size === 2 ? 'underline line-through' : [...lines][0];
  }
  const background = String(style.backgroundColor ?? surface.background);
  if (style.color) style.color = legibleOn(background, String(style.color));
  else if (style.backgroundColor) style.color = wordsOn(background, surface.text);
  return { style, target };
}

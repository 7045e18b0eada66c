/** A piece of a drawing. The app shows it as a component, the server writes it as text. */
export interface SvgNode {
  tag: SvgTag;
  /** Named as components name them: `strokeWidth`. */
  attributes: Record<string, string | number | undefined>;
  children: SvgNode[];
  /** Of a text or a part of one. */
  text?: string;
}

export type SvgTag =
  | 'circle'
  | 'clipPath'
  | 'defs'
  | 'ellipse'
  | 'feDropShadow'
  | 'feGaussianBlur'
  | 'filter'
  | 'g'
  | 'image'
  | 'line'
  | 'linearGradient'
  | 'path'
  | 'pattern'
  | 'polygon'
  | 'radialGradient'
  | 'rect'
  | 'stop'
  | 'svg'
  | 'text'
  | 'textPath';

export const svg = (
  tag: SvgTag,
  attributes: SvgNode['attributes'] = {},
  children: SvgNode[] = [],
): SvgNode => ({ tag, attributes, children });

export const svgText = (
  tag: 'text' | 'textPath',
  attributes: SvgNode['attributes'],
  text: string,
): SvgNode => ({ tag, attributes, children: [], text });

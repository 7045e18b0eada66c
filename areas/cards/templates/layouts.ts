/*
 * Describes where everything stands on the two sides of a card, in five layouts that contain
 * neither real words nor real colours. Each item names a detail and a palette key, and
 * createBcgTemplate puts in the actual text and colour. Small helpers build the items, so a layout
 * reads as a list from the bottom of the card to the top. Positions are in the units of the blank
 * document, 1050 wide and 600 high, and must change with it.
 */
import type { BcgPatternDesign, CardIcon, CardShape } from '@/contract/cards/document';
import type { BcgTemplateContact, Palette } from './catalogue';

type Colour = keyof Palette;
/**
 * The monogram is no detail that somebody enters; it is worked out from the name.
 */
type Content = keyof BcgTemplateContact | 'monogram';

/** "name" is the face that a template writes names in. */
type Font = 'Share' | 'Oswald' | 'Caveat' | 'Playfair Display SC' | 'name';

/**
 * Told apart by their keys: "icon" means a contact line, "content" without it a text, and neither
 * a shape. A new kind must keep to that.
 */
export type Placed = PlacedText | PlacedShape | ContactLine;

interface PlacedText {
  content: Content;
  /** Where the text stands when it doesn't begin at x. */
  align?: 'center' | 'right';
  /** How wide it may get, where an ornament leaves less than the card does. */
  room?: number;
  /**
   * The anchor: the left end of the words, or their middle or right end according to align. A text
   * that is made smaller keeps this point.
   */
  x: number;
  /**
   * The foot of the words, not their top. They rise from here by about their size.
   */
  y: number;
  /**
   * The largest it gets. Fitting only makes words smaller, and not below 14.
   */
  size: number;
  color: Colour;
  /**
   * "name" is replaced by the template's own choice: "serif" for "minimalist-paper", "Share" for
   * the others.
   */
  font: Font;
  isBold: boolean;
}

interface PlacedShape {
  shape: CardShape;
  box: Box;
  fill: Colour;
  border?: Border;
}

/** An icon and the detail beside it. */
interface ContactLine {
  icon: CardIcon;
  content: Content;
  x: number;
  /**
   * The top of the icon, which is 34 high. The text's foot lies 27 lower: an icon at 278 has its
   * words at 305.
   */
  y: number;
  textX: number;
  /** As for a text. */
  room?: number;
}

interface Layout {
  angle: number;
  /**
   * The colour is left out because it is the palette's secondary. Without a pattern the face gets
   * no pattern design.
   */
  pattern?: Omit<BcgPatternDesign, 'color'>;
  /** Lies under the words of both sides. */
  backdrop: Placed[];
  /**
   * Drawn after the backdrop, in this order, so a disc must stand before the monogram that lies on
   * it.
   */
  front: Placed[];
  back: Placed[];
}

type Box = [x: number, y: number, width: number, height: number];
type Border = [color: Colour, width: number];

const text = (
  content: Content,
  [x, y]: [x: number, y: number],
  size: number,
  color: Colour,
  font: Font = 'Share',
): PlacedText => ({ content, x, y, size, color, font, isBold: false });

/**
 * Takes the same arguments as text, so a change there carries over.
 */
const bold = (...words: Parameters<typeof text>): PlacedText => ({
  ...text(...words),
  isBold: true,
});

const aligned = (align: PlacedText['align'], words: PlacedText): PlacedText => ({
  ...words,
  align,
});

const shape = (name: CardShape, box: Box, fill: Colour, border?: Border): Placed => ({
  shape: name,
  box,
  fill,
  border,
});

/** A level line. Its box is as good as flat. */
const rule = (x: number, y: number, length: number, color: Colour, width: number): Placed =>
  shape('line', [x, y, length, 0.5], color, [color, width]);

/** Phone, e-mail and website, one below the other. */
const contactLines = (
  x: number,
  textX: number,
  tops: [number, number, number],
  lastRoom?: number,
): Placed[] => [
  { icon: 'icon-phone', content: 'phone', x, y: tops[0], textX },
  { icon: 'icon-mail', content: 'email', x, y: tops[1], textX },
  { icon: 'icon-globe', content: 'website', x, y: tops[2], textX, room: lastRoom },
];

/** From edge to edge. */
const arc = (y: number, height: number, color: Colour, width: number): Placed =>
  shape('curve', [0, y, 1050, height], color, [color, width]);

/**
 * Both ellipses and the monogram share the middle x = 153: 67 + 172 / 2 and 83 + 140 / 2. Move one
 * and the others must follow. The tagline on the back needs its room of 480 by hand: the arcs
 * reach from edge to edge, and fitting heeds only what begins to the right of a text's anchor or
 * ends to the left of it.
 */
const classic: Layout = {
  angle: 28,
  pattern: { type: 'dots', size: 48, opacity: 0.07 },
  backdrop: [
    rule(65, 68, 920, 'accent', 3),
    arc(505, 86, 'secondary', 13),
    arc(527, 63, 'accent', 6),
    shape('rect', [945, 82, 5, 110], 'secondary'),
  ],
  front: [
    shape('ellipse', [67, 143, 172, 172], 'logo', ['accent', 7]),
    shape('ellipse', [83, 159, 140, 140], 'logo', ['secondary', 3]),
    aligned('center', bold('monogram', [153, 256], 77, 'accent', 'Playfair Display SC')),
    shape('rect', [270, 145, 5, 205], 'accent'),
    bold('name', [302, 225], 65, 'ink', 'Playfair Display SC'),
    text('role', [308, 293], 29, 'accent'),
    text('company', [308, 350], 28, 'ink'),
    rule(308, 383, 578, 'secondary', 3),
    text('tagline', [308, 433], 25, 'secondary'),
  ],
  back: [
    bold('name', [83, 164], 54, 'ink', 'Playfair Display SC'),
    text('role', [83, 217], 25, 'accent'),
    rule(83, 245, 864, 'accent', 3),
    ...contactLines(88, 151, [278, 347, 416]),
    // Under the arc.
    { ...aligned('center', text('tagline', [525, 569], 23, 'accent')), room: 480 },
  ],
};

/**
 * The monogram's x of 910.5 is the middle of its ellipse, 848 + 125 / 2. That ellipse also limits
 * the name on the front: less the gap of 16 it leaves the words from 94 to about 832, some 738
 * wide.
 */
const corporate: Layout = {
  angle: 28,
  pattern: { type: 'grid', size: 74, opacity: 0.055 },
  backdrop: [
    shape('rect', [0, 0, 25, 600], 'accent'),
    rule(80, 82, 895, 'secondary', 4),
    shape('rect', [88, 515, 190, 7], 'accent'),
    shape('rect', [896, 0, 100, 15], 'secondary'),
  ],
  front: [
    bold('company', [94, 151], 32, 'accent', 'Oswald'),
    bold('name', [94, 252], 70, 'ink'),
    text('role', [97, 316], 30, 'secondary'),
    rule(97, 370, 745, 'accent', 3),
    text('tagline', [97, 429], 27, 'ink'),
    shape('ellipse', [848, 170, 125, 125], 'logo', ['secondary', 5]),
    aligned('center', bold('monogram', [910.5, 253], 52, 'accent', 'Oswald')),
  ],
  back: [
    bold('name', [96, 156], 56, 'ink'),
    text('role', [98, 208], 27, 'accent'),
    rule(97, 234, 810, 'secondary', 3),
    ...contactLines(98, 159, [272, 348, 424]),
    bold('company', [315, 530], 24, 'accent', 'Oswald'),
  ],
};

/**
 * The one layout without a pattern, and the one that leaves the font of name and monogram to the
 * template. Four templates share it, two of them with pale backgrounds.
 */
const minimal: Layout = {
  angle: 12,
  backdrop: [
    shape('rect', [68, 86, 7, 420], 'accent'),
    rule(100, 500, 845, 'secondary', 3),
    shape('rect', [920, 82, 12, 12], 'accent'),
  ],
  front: [
    bold('company', [103, 151], 30, 'accent'),
    bold('name', [103, 251], 73, 'ink', 'name'),
    text('role', [106, 310], 29, 'secondary'),
    rule(107, 351, 710, 'accent', 2),
    text('tagline', [107, 408], 26, 'ink'),
    bold('monogram', [830, 461], 66, 'accent', 'name'),
  ],
  back: [
    bold('name', [101, 147], 56, 'ink', 'name'),
    text('role', [105, 196], 27, 'accent'),
    rule(105, 226, 753, 'accent', 2),
    ...contactLines(108, 165, [261, 335, 409]),
    bold('company', [107, 531], 23, 'accent'),
  ],
};

/**
 * The company on the back is anchored at its right end, 980, where the lower line ends too (70 +
 * 910). A longer company name grows to the left.
 */
const industrial: Layout = {
  angle: 28,
  pattern: { type: 'stripes', size: 90, opacity: 0.055 },
  backdrop: [
    shape('rect', [0, 0, 27, 600], 'accent'),
    rule(75, 95, 890, 'accent', 6),
    shape('rect', [838, 0, 160, 22], 'secondary'),
    rule(70, 523, 910, 'secondary', 7),
  ],
  front: [
    bold('company', [95, 154], 32, 'accent', 'Oswald'),
    bold('name', [95, 256], 79, 'ink', 'Oswald'),
    text('role', [96, 322], 32, 'secondary'),
    rule(96, 365, 803, 'accent', 4),
    text('tagline', [96, 426], 27, 'ink'),
    bold('monogram', [865, 462], 65, 'accent', 'Oswald'),
  ],
  back: [
    bold('name', [95, 167], 64, 'ink', 'Oswald'),
    text('role', [97, 216], 28, 'accent'),
    rule(97, 246, 804, 'accent', 3),
    ...contactLines(102, 160, [274, 349, 424]),
    aligned('right', bold('company', [980, 498], 25, 'accent', 'Oswald')),
  ],
};

/**
 * Only the website gets a room of 340, so from 160 its words reach 500 at most. The arc starts at
 * x = 0, left of the words, and so fitting would not take it for an obstacle.
 */
const creative: Layout = {
  angle: 140,
  pattern: { type: 'waves', size: 110, opacity: 0.035 },
  backdrop: [
    shape('ellipse', [833, 65, 140, 140], 'mid', ['secondary', 6]),
    shape('ellipse', [888, 150, 70, 70], 'mid', ['accent', 5]),
    arc(485, 100, 'secondary', 12),
    shape('rect', [66, 69, 160, 8], 'accent'),
  ],
  front: [
    bold('company', [87, 141], 30, 'accent'),
    bold('name', [88, 263], 83, 'ink', 'Caveat'),
    text('role', [91, 327], 33, 'secondary'),
    rule(90, 359, 710, 'accent', 4),
    text('tagline', [91, 418], 29, 'ink'),
    bold('monogram', [853, 377], 65, 'accent', 'Caveat'),
  ],
  back: [
    bold('name', [95, 165], 65, 'ink', 'Caveat'),
    text('role', [97, 218], 28, 'accent'),
    rule(96, 243, 801, 'secondary', 3),
    // Up to where the arc rises.
    ...contactLines(99, 160, [271, 348, 425], 340),
    aligned('center', bold('company', [525, 545], 24, 'accent')),
  ],
};

/**
 * The keys are the names that layoutOfTemplate uses.
 */
export const layouts = { classic, corporate, minimal, industrial, creative };

/*
 * Draws up to three pictures side by side as SVG nodes, under a label saying that it is no
 * fitting. `composeLook` works out a place for each picture that is there, and `draw` fills it
 * with the picture and its caption. Places and names are matched by their position, so both must
 * list the pictures in the same order.
 */
import { type SvgNode, svg, svgText } from '../../../../contract/cards/drawing/svgNode';

/** Data addresses, or null. */
interface LookPictures {
  bodyImage: string | null;
  fabricImage: string | null;
  designImage: string | null;
}

export const lookSize = { width: 720, height: 960 };

const label = 'Composed from your pictures · not a fitting';
const labelHeight = 64;
const gap = 8;
const captions = { bodyImage: 'You', fabricImage: 'Fabric', designImage: 'Style' };

interface Place {
  x: number;
  y: number;
  width: number;
  height: number;
}

/** One below the other, in a column. */
function inColumn(count: number, x: number, width: number): Place[] {
  // Two pictures get (960 - 64 - 8) / 2 = 444 each, and the second starts at 452. With none the
  // division gives Infinity, but the empty list never uses it.
  const height = (lookSize.height - labelHeight - gap * (count - 1)) / count;
  return Array.from({ length: count }, (_, index) => ({
    x,
    y: index * (height + gap),
    width,
    height,
  }));
}

/**
 * `slice` fills the place and crops what sticks out, and `YMin` keeps the top of the picture,
 * where a face would be.
 */
const draw = (picture: string, caption: string, { x, y, width, height }: Place): SvgNode[] => [
  svg('image', { href: picture, x, y, width, height, preserveAspectRatio: 'xMidYMin slice' }),
  svg('rect', {
    x: x + 12,
    y: y + 12,
    width: 96,
    height: 36,
    rx: 18,
    fill: '#080F1E',
    opacity: 0.78,
  }),
  svgText(
    'text',
    { x: x + 60, y: y + 37, fontSize: 20, textAnchor: 'middle', fill: '#FFFFFF' },
    caption,
  ),
];

/** The pictures beside each other, with a label that says so. The photo is the largest. */
export function composeLook(pictures: LookPictures): SvgNode[] {
  const { width, height } = lookSize;
  const { bodyImage, fabricImage, designImage } = pictures;
  const references = [fabricImage, designImage].filter(Boolean).length;
  // Beside references the photo takes 452, which with the gap leaves them 720 - 460 = 260. Alone
  // it fills the width.
  const bodyWidth = references ? 452 : width;
  const left = bodyImage ? bodyWidth + gap : 0;
  const places = [
    ...(bodyImage ? inColumn(1, 0, bodyWidth) : []),
    ...inColumn(references, left, width - left),
  ];
  const names = (['bodyImage', 'fabricImage', 'designImage'] as const).filter(
    (name) => pictures[name],
  );
  return [
    svg('rect', { width, height, fill: '#080F1E' }),
    ...names.flatMap((name, index) => {
      const [picture, place] = [pictures[name], places[index]];
      return picture && place ? draw(picture, captions[name], place) : [];
    }),
    svgText(
      'text',
      { x: width / 2, y: height - 24, fontSize: 24, textAnchor: 'middle', fill: '#C5D0DF' },
      label,
    ),
  ];
}

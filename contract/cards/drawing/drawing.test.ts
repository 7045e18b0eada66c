/*
 * Checks the nodes that drawFace returns, without rendering them. Each test draws the front of a
 * small card through draw, then looks at the last node or collects nodes by tag with find.
 * Expected attributes are partial, so a test names just the values it cares about.
 */
import type { BcgCardDocument, BcgCardFace } from '../document';
import { drawFace } from './drawFace';
import type { DrawingPlace } from './place';
import type { SvgNode, SvgTag } from './svgNode';

const place: DrawingPlace = {
  name: 'card',
  letteringOf: (family = 'sans-serif') => ({ fontFamily: family, fontWeight: 'normal' }),
  imageUris: { photo: 'data:image/png,photo' },
};

/**
 * The box spans 100 to 300 across and 100 to 200 down, so its middle is 200,150. The numbers
 * expected below follow from it.
 */
const base = { layerId: 'base', x: 100, y: 100, width: 200, height: 100 };
const text = { ...base, kind: 'text', text: 'One\nTwo', fontSize: 20, color: '#000000' };
const image = { ...base, kind: 'image', assetId: 'photo' };
const layer = { id: 'base', name: 'Base', visible: true, locked: false };

/**
 * The cast allows a card with just the fields that drawing reads. It has no back, so this helper
 * can't draw that side. Fields in the second argument replace those of the default face.
 */
function draw(elements: object[], face: Partial<BcgCardFace> = {}): SvgNode[] {
  const front = { background: '#FFFFFF', layers: [layer], groups: [], elements, ...face };
  const dimensions = { width: 1050, height: 600, unit: 'px' };
  return drawFace({ dimensions, faces: { front } } as unknown as BcgCardDocument, 'front', place);
}

/**
 * Lists a parent before its children and siblings in drawing order, which the expected lists rely
 * on.
 */
const find = (nodes: SvgNode[], tag: SvgTag): SvgNode[] =>
  nodes.flatMap((node) => [...(node.tag === tag ? [node] : []), ...find(node.children, tag)]);

// Each row gives a title, an element, a tag and the attributes expected of the nodes with that
// tag, in order. An empty list means that there must be none. Zoom 2 makes the picture 400 by 200
// and moves it back by 100 and 50, hence 0,50. Ink of width 4 in a box 200 wide becomes 4 / 200 =
// 0.02. For the missing picture, the first rectangle is the card's background.
test.each<[string, object, SvgTag, object[]]>([
  ['lines', text, 'text', [{ y: 100, textAnchor: 'start' }, { y: 124 }]],
  ['single letters', { ...text, textLayout: 'vertical' }, 'text', Array(6).fill({ x: 100 })],
  [
    'a curve that rises',
    { ...text, text: 'Round', textLayout: 'arc', curveAmount: 1 },
    'path',
    [{ d: 'M100 100Q200 -40 300 100' }],
  ],
  [
    'a picture in the middle of its zoom',
    { ...image, cropZoom: 2 },
    'image',
    [{ x: 0, y: 50, width: 400, height: 200 }],
  ],
  ['a whole picture', image, 'clipPath', []],
  ['a picture that fills its box', { ...image, imageFit: 'cover' }, 'clipPath', [{}]],
  ['a picture that is missing', { ...image, assetId: 'lost' }, 'rect', [{}, { fill: '#CBD5E1' }]],
  [
    'ink as thick as it says',
    {
      ...base,
      kind: 'ink',
      strokes: [
        [
          [0, 0],
          [1, 1],
        ],
      ],
      strokeWidth: 4,
    },
    'path',
    [{ d: 'M0 0L1 1', strokeWidth: 0.02 }],
  ],
])('draws %s', (_, element, tag, attributes) => {
  const found = find(draw([{ ...element, id: 'one' }]), tag);
  expect(found.map((node) => node.attributes)).toMatchObject(attributes);
  expect(found).toHaveLength(attributes.length);
});

test('an element turns about its own middle', () => {
  const shape = { ...base, id: 'one', kind: 'shape', shape: 'rect', fill: '#000000' };
  // The background comes first, so the last node is the group around the element, which carries
  // the turn.
  expect(draw([{ ...shape, rotation: 90 }]).at(-1)?.attributes.transform).toBe(
    'rotate(90 200 150)',
  );
});

test('hidden layers, groups and elements are left out', () => {
  const shape = { ...base, kind: 'shape', shape: 'ellipse', fill: '#000000' };
  // Each of the last three has a single reason to be hidden, so a rule that stops working raises
  // the count above one.
  const nodes = draw(
    [
      { ...shape, id: 'shown' },
      { ...shape, id: 'hidden', visible: false },
      { ...shape, id: 'grouped', groupId: 'group' },
      { ...shape, id: 'below', layerId: 'lower' },
    ],
    {
      layers: [layer, { ...layer, id: 'lower', visible: false }],
      groups: [{ ...layer, id: 'group', visible: false }],
    },
  );
  expect(find(nodes, 'ellipse')).toHaveLength(1);
});

test('ids begin with the name of the drawing, which may stand beside others', () => {
  const stops = [0, 1].map((offset) => ({ color: '#000000', offset, opacity: 1 }));
  const shape = {
    ...base,
    id: 'one',
    kind: 'shape',
    shape: 'star',
    fill: '#000000',
    blurRadius: 2,
  };
  // Gradient, metal and blur are all set so that each kind of id appears; the background's
  // gradient is found first because it is drawn first.
  const nodes = draw([{ ...shape, metallic: 'gold' }], {
    backgroundDesign: { type: 'linear', angle: 90, stops },
  });
  const gradients = find(nodes, 'linearGradient').map(({ attributes }) => attributes);
  expect(gradients).toMatchObject([
    { id: 'card-background', y1: '0%', y2: '100%' },
    { id: 'card-one-metal' },
  ]);
  expect(find(nodes, 'filter')[0]?.attributes.id).toBe('card-one-effects');
});

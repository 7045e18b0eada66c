/*
 * Checks card designs that come as unknown values and rebuilds them from known fields only. Small
 * readers for numbers, texts and colours are combined by record, listOf, optional and nullable
 * into readers for elements, faces and the whole document. A reader returns the accepted value or
 * throws a CardFault, so the first fault ends the check and no partial design comes back. Rules
 * that span several fields, such as references to layers or unique ids, run after the fields have
 * been read. The readers are constants built while the module loads, so each must stand below the
 * ones it is made of.
 */
import { type Fields, fieldsOf, isFields } from '../fields';
import {
  BCG_ID_PATTERN,
  type BcgCardDocument,
  type BcgCardElement,
  type BcgCardFace,
  type CardOrientation,
  refuseDimensions,
} from './document';

/** Takes a value as it is, or refuses it with a sentence that can be shown. */
type Reader = (value: unknown, name: string) => unknown;

/** The fields of a record. Whatever else it holds is left out. */
type Readers = Record<string, Reader>;

/** Says what is wrong with a design. */
export class CardFault extends Error {}

/**
 * Never returns, which lets it stand wherever a reader has to give a value, and lets checks call
 * it as a statement that ends them.
 */
const refuse = (name: string): never => {
  throw new CardFault(`The card's ${name} can't be used.`);
};

const test =
  (isRight: (value: unknown) => boolean): Reader =>
  (value, name) =>
    isRight(value) ? value : refuse(name);

/**
 * Refuses NaN and the infinities as well as numerals in a string, such as "12".
 */
const isNumber = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value);

const flag = test((value) => typeof value === 'boolean');
const number = (least: number, most: number) =>
  test((value) => isNumber(value) && value >= least && value <= most);
/**
 * The upper limit counts all characters, the lower one only what is left after trimming. A title
 * of three spaces is therefore refused with a shortest length of 1. The text itself is returned
 * untrimmed.
 */
const text = (longest: number, shortest = 0) =>
  test(
    (value) =>
      typeof value === 'string' && value.length <= longest && value.trim().length >= shortest,
  );
/**
 * Compares strictly: where 2 is expected, "2" is refused.
 */
const oneOf = (...values: unknown[]) => test((value) => values.includes(value));
const id = test((value) => typeof value === 'string' && BCG_ID_PATTERN.test(value));
/**
 * Exactly six hex digits in either case: "#A0b1C2" passes, "#fff" doesn't.
 */
const colour = test((value) => typeof value === 'string' && /^#[\da-f]{6}$/i.test(value));
const fraction = number(0, 1);
const angle = number(-360, 360);
/** Far enough for whatever still reaches onto the largest card. */
const position = number(-20_000, 20_000);
const size = number(0, 20_000);

/** Cards grow up to five times, and what is on them grows along. */
const thickness = number(0, 500);

/**
 * Lets a missing field through but not null. A field that may be either is wrapped twice, as
 * groupId is.
 */
const optional =
  (read: Reader): Reader =>
  (value, name) =>
    value === undefined ? undefined : read(value, name);
const nullable =
  (read: Reader): Reader =>
  (value, name) =>
    value === null ? null : read(value, name);
const listOf =
  (read: Reader, least: number, most: number): Reader =>
  (value, name) => {
    if (!Array.isArray(value) || value.length < least || value.length > most) return refuse(name);
    // Items are read under the name of the list, so a bad one is reported as the list unless its
    // own reader names something narrower.
    return value.map((item) => read(item, name));
  };

const record =
  (readers: Readers): Reader =>
  (value, name) => {
    if (!isFields(value)) return refuse(name);
    const read: Fields = {};
    for (const [field, reader] of Object.entries(readers)) {
      // The message names the innermost field that failed, not the path to it.
      const found = reader(value[field], wordsOf(field));
      // An optional field that is missing stays missing in the copy instead of becoming a key with
      // undefined. Null is kept, since it can be a value of its own.
      if (found !== undefined) read[field] = found;
    }
    return read;
  };

/**
 * Makes a field readable in a message: "backgroundOpacity" becomes "background opacity".
 */
const wordsOf = (field: string) => field.replace(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`);

const shadow = record({
  dx: position,
  dy: position,
  blur: thickness,
  color: colour,
  opacity: fraction,
});

/**
 * Spread into the reader of each kind. A new kind has to be added to the list here as well as to
 * elementReaders, or its elements are refused.
 */
const anyElement: Readers = {
  id,
  kind: oneOf('text', 'shape', 'image', 'ink'),
  layerId: id,
  groupId: optional(nullable(id)),
  visible: optional(flag),
  locked: optional(flag),
  opacity: optional(fraction),
  rotation: optional(angle),
  coordinateMode: optional(oneOf('absolute', 'relative')),
  x: position,
  y: position,
  width: optional(size),
  height: optional(size),
  shadow: optional(nullable(shadow)),
  blurRadius: optional(thickness),
};

/**
 * Ink holds 1 to 64 strokes of 2 to 512 points, and a point is a pair of fractions from 0 to 1,
 * such as [0.25, 0.8].
 */
const elementReaders: Record<BcgCardElement['kind'], Reader> = {
  text: record({
    ...anyElement,
    text: text(500),
    fontSize: number(1, 2000),
    color: colour,
    fontFamily: optional(text(60)),
    fontWeight: optional(oneOf('normal', 'bold')),
    fontStyle: optional(oneOf('normal', 'italic', 'oblique')),
    letterSpacing: optional(number(-50, 200)),
    lineHeight: optional(number(0.5, 5)),
    textAlign: optional(oneOf('left', 'center', 'right')),
    textLayout: optional(oneOf('horizontal', 'vertical', 'arc')),
    curveAmount: optional(number(-1, 1)),
    textDirection: optional(oneOf('auto', 'ltr', 'rtl')),
    outlineWidth: optional(thickness),
    outlineColor: optional(colour),
  }),
  shape: record({
    ...anyElement,
    shape: oneOf(
      ...['rect', 'ellipse', 'line', 'curve', 'polygon', 'star', 'diamond'],
      ...['icon-phone', 'icon-mail', 'icon-globe', 'icon-location'],
    ),
    fill: colour,
    stroke: optional(colour),
    strokeWidth: optional(thickness),
    radius: optional(size),
    metallic: optional(oneOf('none', 'gold', 'silver', 'bronze')),
    iconColor: optional(colour),
  }),
  image: record({
    ...anyElement,
    assetId: id,
    imageFit: optional(oneOf('contain', 'cover')),
    imageMask: optional(oneOf('none', 'circle')),
    cropZoom: optional(number(1, 4)),
    cropOffsetX: optional(number(-1, 1)),
    cropOffsetY: optional(number(-1, 1)),
  }),
  ink: record({
    ...anyElement,
    strokes: listOf(listOf(listOf(fraction, 2, 2), 2, 512), 1, 64),
    inkColor: optional(colour),
    strokeWidth: optional(thickness),
    decorativeSignature: optional(flag),
  }),
};

const layer = record({ id, name: text(100), visible: flag, locked: flag });

const ascendingStops: Reader = (value, name) => {
  const stops = listOf(
    record({ color: colour, offset: fraction, opacity: fraction }),
    2,
    8,
  )(value, name) as { offset: number }[];
  // Equal offsets are allowed, which gives a hard edge: 0, 0.5, 0.5, 1 passes, while 0.6, 0.4 is
  // refused. The first stop is compared with 0.
  const isAscending = stops.every(({ offset }, index) => offset >= (stops[index - 1]?.offset ?? 0));
  return isAscending ? stops : refuse(name);
};

const readBackgroundDesign = record({
  type: oneOf('linear', 'radial'),
  angle,
  stops: ascendingStops,
});

const readPatternDesign = record({
  type: oneOf('dots', 'stripes', 'grid', 'waves'),
  color: colour,
  size: number(2, 1250),
  opacity: fraction,
});

/**
 * A face needs at least one layer, even without elements, while groups and elements may be empty
 * lists.
 */
const faceFields = record({
  background: colour,
  backgroundOpacity: optional(fraction),
  accentColor: optional(colour),
  backgroundDesign: optional(readBackgroundDesign),
  patternDesign: optional(readPatternDesign),
  layers: listOf(layer, 1, 50),
  groups: listOf(layer, 0, 200),
  elements: listOf((value) => checkCardElement(value), 0, 300),
});

const face: Reader = (value, name) => {
  const read = faceFields(value, name) as BcgCardFace;
  const layerIds = new Set(read.layers.map((one) => one.id));
  const groupIds = new Set(read.groups.map((one) => one.id));
  // An element must name a layer of its own face; one that exists only on the other side doesn't
  // count. A group is optional, but if it is named, it has to exist here too.
  const hasItsPlace = ({ layerId, groupId }: BcgCardElement) =>
    layerIds.has(layerId) && (!groupId || groupIds.has(groupId));
  return read.elements.every(hasItsPlace) ? read : refuse('layers and groups');
};

const documentFields = record({
  schemaVersion: oneOf(2),
  title: text(1000, 1),
  cardType: oneOf('professional', 'personal', 'corporate'),
  orientation: oneOf('landscape', 'portrait'),
  dimensions: record({ width: number(100, 5000), height: number(100, 5000), unit: oneOf('px') }),
  faces: record({ front: face, back: face }),
});

/** Whatever came from outside as a card's design, or a CardFault. */
export function checkCardDocument(value: unknown): BcgCardDocument {
  const document = documentFields(value, 'design') as BcgCardDocument;
  const { dimensions, faces, orientation } = document;
  // Runs once width and height are known to be numbers from 100 to 5000, and judges them together
  // with the orientation.
  checkDimensions(dimensions.width, dimensions.height, orientation);
  // Ids have to be unique across both faces, so an element on the back can't repeat an id from the
  // front.
  const ids = [...faces.front.elements, ...faces.back.elements].map((element) => element.id);
  if (new Set(ids).size < ids.length) refuse('elements');
  return document;
}

function checkCardElement(value: unknown): BcgCardElement {
  const { kind } = fieldsOf(value);
  // Goes through the table's own entries, so a kind such as "constructor" finds no reader and is
  // refused like any unknown one.
  const read = Object.entries(elementReaders).find(([name]) => name === kind)?.[1];
  return (read ? read(value, `${kind}`) : refuse('element')) as BcgCardElement;
}

/**
 * Takes unknown values, so it can also be called with sizes that no reader has seen. It turns the
 * sentence from refuseDimensions into a CardFault.
 */
export function checkDimensions(
  width: unknown,
  height: unknown,
  orientation: CardOrientation,
): void {
  const refusal = refuseDimensions(width, height, orientation);
  if (refusal) throw new CardFault(refusal);
}

/**
 * This and the next three check a single value by the rules of the whole document, and throw a
 * CardFault just the same: "red" gives "The card's colour can't be used."
 */
export const checkColour = (value: unknown) => colour(value, 'colour') as string;
export const checkFraction = (value: unknown) => fraction(value, 'opacity') as number;
export const checkBackgroundDesign = (value: unknown) =>
  readBackgroundDesign(value, 'gradient') as NonNullable<BcgCardFace['backgroundDesign']>;
export const checkPatternDesign = (value: unknown) =>
  readPatternDesign(value, 'pattern') as NonNullable<BcgCardFace['patternDesign']>;

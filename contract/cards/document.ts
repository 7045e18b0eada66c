/**
 * The design of a business card. Lengths are card pixels from the top left corner, angles are
 * clockwise degrees, opacities go from 0 to 1, colours are "#" and six hexadecimal digits.
 */
export interface BcgCardDocument {
  schemaVersion: 2;
  title: string;
  cardType: CardType;
  orientation: CardOrientation;
  dimensions: { width: number; height: number; unit: 'px' };
  faces: Record<CardSide, BcgCardFace>;
}

export type CardSide = 'front' | 'back';
type CardType = 'professional' | 'personal' | 'corporate';
export type CardOrientation = 'landscape' | 'portrait';

export interface BcgCardFace {
  background: string;
  backgroundOpacity?: number;
  accentColor?: string;
  /** Drawn in place of the plain background. */
  backgroundDesign?: BcgBackgroundDesign;
  patternDesign?: BcgPatternDesign;
  /** At least one; the first lies at the bottom. */
  layers: BcgLayer[];
  groups: BcgElementGroup[];
  /** Within a layer, the first lies at the bottom. */
  elements: BcgCardElement[];
}

export interface BcgBackgroundDesign {
  type: 'linear' | 'radial';
  /** 0 runs from left to right, 90 from top to bottom. */
  angle: number;
  stops: BcgGradientStop[];
}

export interface BcgGradientStop {
  color: string;
  offset: number;
  opacity: number;
}

export interface BcgPatternDesign {
  type: 'dots' | 'stripes' | 'grid' | 'waves';
  color: string;
  /** The side of the tile that repeats. */
  size: number;
  opacity: number;
}

export interface BcgLayer {
  id: string;
  name: string;
  visible: boolean;
  locked: boolean;
}

export type BcgElementGroup = BcgLayer;

export interface BcgShadow {
  dx: number;
  dy: number;
  blur: number;
  color: string;
  opacity: number;
}

interface ElementBase {
  id: string;
  layerId: string;
  groupId?: string | null;
  visible?: boolean;
  locked?: boolean;
  opacity?: number;
  rotation?: number;
  /** "relative" stores position and size as fractions of the card's. */
  coordinateMode?: 'absolute' | 'relative';
  /** The top left corner; of a text, the anchor on the baseline of its first line. */
  x: number;
  y: number;
  width?: number;
  height?: number;
  shadow?: BcgShadow | null;
  blurRadius?: number;
}

export interface BcgTextElement extends ElementBase {
  kind: 'text';
  text: string;
  fontSize: number;
  color: string;
  fontFamily?: string;
  fontWeight?: 'normal' | 'bold';
  fontStyle?: 'normal' | 'italic' | 'oblique';
  letterSpacing?: number;
  /** Times the font size. */
  lineHeight?: number;
  /** Which end of the text stands at x. */
  textAlign?: 'left' | 'center' | 'right';
  textLayout?: 'horizontal' | 'vertical' | 'arc';
  /** Upwards when positive. */
  curveAmount?: number;
  textDirection?: 'auto' | 'ltr' | 'rtl';
  outlineWidth?: number;
  outlineColor?: string;
}

export type CardShape =
  'rect' | 'ellipse' | 'line' | 'curve' | 'polygon' | 'star' | 'diamond' | CardIcon;

export type CardIcon = 'icon-phone' | 'icon-mail' | 'icon-globe' | 'icon-location';

export interface BcgShapeElement extends ElementBase {
  kind: 'shape';
  shape: CardShape;
  fill: string;
  stroke?: string;
  strokeWidth?: number;
  radius?: number;
  metallic?: 'none' | 'gold' | 'silver' | 'bronze';
  iconColor?: string;
}

export interface BcgImageElement extends ElementBase {
  kind: 'image';
  assetId: string;
  imageFit?: 'contain' | 'cover';
  imageMask?: 'none' | 'circle';
  cropZoom?: number;
  cropOffsetX?: number;
  cropOffsetY?: number;
}

/** A point of a stroke, in fractions of the element's box. */
export type InkPoint = [x: number, y: number];

export interface BcgInkElement extends ElementBase {
  kind: 'ink';
  strokes: InkPoint[][];
  inkColor?: string;
  strokeWidth?: number;
  /** Artwork, and never a signature that proves anything. */
  decorativeSignature?: boolean;
}

export type BcgCardElement = BcgTextElement | BcgShapeElement | BcgImageElement | BcgInkElement;

/** The form of every id that goes to the card service or comes from there. */
export const BCG_ID_PATTERN =
  /^[\da-f]{8}-[\da-f]{4}-[1-8][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i;

export const cardSides: readonly CardSide[] = ['front', 'back'];

export const otherSide = (side: CardSide): CardSide => (side === 'front' ? 'back' : 'front');

/** Why a card can't have this size, or null. A square fits both orientations. */
export function refuseDimensions(
  width: unknown,
  height: unknown,
  orientation: CardOrientation,
): string | null {
  const isSide = (value: unknown): value is number =>
    Number.isInteger(value) && (value as number) >= 100 && (value as number) <= 5000;
  const fits =
    isSide(width) &&
    isSide(height) &&
    width * height <= 16_000_000 &&
    (orientation === 'landscape' ? width >= height : height >= width);
  return fits
    ? null
    : 'Choose valid card dimensions (100–5000 pixels, max 16 million pixels), consistent with orientation.';
}

/** What of a face is drawn, from the bottom to the top. */
export function visibleElements(face: BcgCardFace): BcgCardElement[] {
  const hiddenGroups = new Set(face.groups.filter(({ visible }) => !visible).map(({ id }) => id));
  return face.layers
    .filter(({ visible }) => visible)
    .flatMap(({ id }) =>
      face.elements.filter(
        ({ layerId, visible, groupId }) =>
          layerId === id && visible !== false && !(groupId && hiddenGroups.has(groupId)),
      ),
    );
}

/** Whether neither the element itself nor its layer or group holds it in its place. */
export function canMove(face: BcgCardFace, { locked, layerId, groupId }: BcgCardElement): boolean {
  const holds = (holder: BcgLayer) =>
    holder.locked && (holder.id === layerId || holder.id === groupId);
  return !locked && !face.layers.some(holds) && !face.groups.some(holds);
}

/*
 * Draws one side of a card as a pile of equally large SVG layers. The visible elements are cut
 * into runs that stay or move, and moving runs are wrapped in `Mover`, so they can shift without
 * the others being drawn again. Frames for the selected elements are cut the same way and lie on
 * top. Drawing and frames are memoised separately, so a new selection rebuilds only the frames.
 */
import { type ComponentType, memo, type PropsWithChildren, useId, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Svg } from 'react-native-svg';

import {
  type BcgCardDocument,
  type BcgCardElement,
  type CardSide,
  visibleElements,
} from '@/contract/cards/document';
import { drawBackground } from '@/contract/cards/drawing/background';
import { drawElement } from '@/contract/cards/drawing/element';
import type { DrawingPlace } from '@/contract/cards/drawing/place';
import { type SvgNode, svg } from '@/contract/cards/drawing/svgNode';
import { outerBox } from '@/contract/cards/geometry';
import { cardLettering } from '../../fonts';
import { useCardFonts } from './cardFonts';
import { SvgNodes } from './SvgNodes';

interface CardCanvasProps {
  document: BcgCardDocument;
  side: CardSide;
  /** On the screen; the height follows from the card's proportions. */
  width: number;
  imageUris?: DrawingPlace['imageUris'];
  /** Framed, so that one sees what the tools work on. */
  selected?: string[];
  /** Elements that are drawn apart from the others, inside what moves them. */
  moving?: string[];
  /**
   * Wraps each moving layer, so it is mounted several times when resting elements lie between
   * moving ones or when moving elements are framed.
   */
  Mover?: ComponentType<PropsWithChildren>;
}

/**
 * Shared defaults. A new `[]` or `{}` in each render would count as a changed dependency and make
 * the memos below run every time.
 */
const none: string[] = [];
const noImages = {};

/**
 * A card of 1000 by 600 shown 500 wide becomes 300 high. The lower bound of 1 keeps a width of
 * zero from dividing by zero.
 */
export const heightFor = (width: number, { dimensions }: BcgCardDocument): number =>
  (width * dimensions.height) / Math.max(1, dimensions.width);

/** One side of a card. While something moves, everything else stays as it was drawn. */
export const BcgCardCanvas = memo(function BcgCardCanvas({
  document,
  side,
  width,
  imageUris = noImages,
  selected = none,
  moving = none,
  Mover = Still,
}: CardCanvasProps) {
  // Differs between mounted canvases, so names built from it for one drawing don't meet those of
  // another.
  const name = useId();
  const { isLoaded } = useCardFonts();
  const slices = useMemo(() => {
    const place: DrawingPlace = {
      name,
      imageUris,
      // `isLoaded` is also a dependency of this memo, so the elements are drawn again with new
      // lettering once the fonts arrive.
      letteringOf: (family, isBold) => cardLettering(family, isBold, isLoaded),
    };
    const face = document.faces[side];
    const background = drawBackground(face, document.dimensions, name);
    const elements = visibleElements(face);
    // The background goes into the first slice, which `sliceApart` guarantees to be a resting one.
    // It is therefore drawn on a card without elements too, and stays put when the lowest element
    // moves.
    return sliceApart(elements, moving, true).map(({ isMoving, members }, index) => ({
      isMoving,
      nodes: [
        ...(index ? [] : background),
        ...members.map((element) => drawElement(element, document, place)),
      ],
    }));
  }, [document, side, moving, imageUris, isLoaded, name]);
  const frames = useMemo(() => {
    const elements = visibleElements(document.faces[side]);
    const framed = elements.filter(({ id }) => selected.includes(id));
    // No background is asked for here, so an empty selection adds no layer.
    return sliceApart(framed, moving).map(({ isMoving, members }) => ({
      isMoving,
      nodes: members.flatMap((element) => selectionFrame(element, document)),
    }));
  }, [document, side, selected, moving]);

  const { dimensions } = document;
  // Nodes use the card's own units; the view box scales them to whatever width is on the screen.
  const viewBox = `0 0 ${dimensions.width} ${dimensions.height}`;
  const size = { width, height: heightFor(width, document) };
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel={`${document.title}, ${side}`}
      style={[styles.card, size]}
    >
      {[...slices, ...frames].map(({ isMoving, nodes }, index) => {
        const drawing = (
          <Svg {...size} viewBox={viewBox} style={styles.slice}>
            <SvgNodes nodes={nodes} />
          </Svg>
        );
        return isMoving ? <Mover key={index}>{drawing}</Mover> : <View key={index}>{drawing}</View>;
      })}
    </View>
  );
});

const Still = ({ children }: PropsWithChildren) => <View>{children}</View>;

interface Slice {
  isMoving: boolean;
  members: BcgCardElement[];
}

/** Neighbours that move, or stay, together. The background needs a first slice that stays. */
function sliceApart(elements: BcgCardElement[], moving: string[], hasBackground = false): Slice[] {
  // With a, b and c where only b moves, the slices are a, then b, then c. If a moves as well and a
  // background is wanted, they are an empty one, then a with b, then c.
  const slices: Slice[] = hasBackground ? [{ isMoving: false, members: [] }] : [];
  for (const element of elements) {
    const isMoving = moving.includes(element.id);
    const last = slices.at(-1);
    // Only the last slice may grow. Adding to an earlier one would save a layer but change which
    // element covers which.
    if (last?.isMoving === isMoving) last.members.push(element);
    else slices.push({ isMoving, members: [element] });
  }
  return slices;
}

/** Free space between an element and its frame, and the least size of what is framed. */
const frameGap = 5;
const smallestFramed = 16;

/** Dashes of light over a dark line, so that they show on every colour. */
function selectionFrame(element: BcgCardElement, document: BcgCardDocument): SvgNode[] {
  const box = outerBox(element, document);
  // Strokes and dashes follow the card's width: at 1050 the unit is 1, at 525 it is 0.5, which
  // gives a line of 2 with dashes of 5 and gaps of 3.
  const unit = document.dimensions.width / 1050;
  const area = {
    x: box.x - frameGap,
    y: box.y - frameGap,
    width: Math.max(smallestFramed, box.width) + 2 * frameGap,
    height: Math.max(smallestFramed, box.height) + 2 * frameGap,
    fill: 'none',
    strokeWidth: 4 * unit,
  };
  return [
    svg('rect', { ...area, stroke: '#07152C', strokeOpacity: 0.6 }),
    svg('rect', { ...area, stroke: '#61D6D0', strokeDasharray: `${10 * unit} ${6 * unit}` }),
  ];
}

/**
 * Touches pass through the card to whatever handles them around it. The slices are placed
 * absolutely so that they cover each other exactly.
 */
const styles = StyleSheet.create({
  card: { overflow: 'hidden', pointerEvents: 'none' },
  slice: { position: 'absolute', top: 0, left: 0 },
});

import {
  type BcgCardDocument,
  type BcgCardElement,
  type CardSide,
  visibleElements,
} from '@/contract/cards/document';
import { boundsOnCard, findElementPlacement, type Point } from '@/contract/cards/geometry';
import { inkOn } from '../colours/readableInk';
import { assetPalette } from '../service/images';
import { addToSide } from './editing';
import { currentDocument, type Studio } from './studio';

/** Lines and icons cover next to nothing of their boxes, and what is faint shows the ground behind it. */
const isGround = (element: BcgCardElement): boolean =>
  (element.opacity ?? 1) > 0.5 &&
  (element.kind === 'image' ||
    (element.kind === 'shape' && !/^(line|curve|icon-.*)$/.test(element.shape)));

/** The colours of what lies beneath a place: a picture, a shape, or the card itself. */
async function groundsAt(
  document: BcgCardDocument,
  side: CardSide,
  { x, y }: Point,
): Promise<string[]> {
  const face = document.faces[side];
  const beneath = visibleElements(face).findLast((element) => {
    const box = boundsOnCard(element, document);
    const isThere = x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height;
    return isThere && isGround(element);
  });
  if (beneath?.kind === 'shape') return [beneath.fill];
  if (beneath?.kind === 'image') {
    const { colors } = await assetPalette(beneath.assetId).catch(() => ({ colors: [] }));
    if (colors.length) return colors.map(({ color }) => color);
  }
  return face.backgroundDesign?.stops.map(({ color }) => color) ?? [face.background];
}

/** Adds words that can be changed at once, in a colour that reads where they stand. */
export async function addText(studio: Studio): Promise<void> {
  const { side } = studio.store.getState();
  const document = currentDocument(studio.store.getState());
  if (!document) return;
  const [text, fontSize] = ['Your text', 32];
  const place = findElementPlacement(document, side, 'text', text, fontSize);
  const color = inkOn(await groundsAt(document, side, place));
  const isAdded = await addToSide(studio, 'add-text', { text, fontSize, ...place, color });
  if (isAdded) studio.store.setState({ toolTab: 'typography' });
}

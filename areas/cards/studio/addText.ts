import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import { boundsOnCard, findElementPlacement, type Point } from '@/contract/cards/geometry';
import { inkOn } from '../colours/readableInk';
import { assetPalette } from '../service/images';
import { addToSide } from './editing';
import { currentDocument, type Studio } from './studio';

/** The colours of what lies beneath a place: a picture, a shape, or the card itself. */
async function groundsAt(
  document: BcgCardDocument,
  side: CardSide,
  { x, y }: Point,
): Promise<string[]> {
  const { elements, background, backgroundDesign } = document.faces[side];
  const beneath = elements.findLast((element) => {
    const box = boundsOnCard(element, document);
    const isThere = x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height;
    return isThere && element.visible !== false && ['image', 'shape'].includes(element.kind);
  });
  if (beneath?.kind === 'shape') return [beneath.fill];
  if (beneath?.kind === 'image') {
    const { colors } = await assetPalette(beneath.assetId).catch(() => ({ colors: [] }));
    if (colors.length) return colors.map(({ color }) => color);
  }
  return backgroundDesign?.stops.map(({ color }) => color) ?? [background];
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

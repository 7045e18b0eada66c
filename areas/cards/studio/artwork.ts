/*
 * Places the person's pictures on the open card and fetches the picture data that the card needs.
 * addArtwork uploads first, because the add-image step needs the asset id, and then sends its
 * changes through the editing functions. followPictures listens to the store and fills imageUris
 * for whatever document is current. Both look at the store again after waiting, since another card
 * may have been opened by then.
 */
import { type BcgCardDocument, cardSides } from '@/contract/cards/document';
import type { AssetKind } from '@/contract/cards/records';
import type { PickedImage } from '@/platform/media/imageLibrary';
import { assetPalette, imageDataUri, upload } from '../service/images';
import { addToSide, runSideOperation } from './editing';
import { currentDocument, currentFace, type Studio, workOnCard } from './studio';

/** Puts a picture of the person on the card. A background goes beneath everything else. */
export async function addArtwork(
  studio: Studio,
  kind: AssetKind,
  image: PickedImage,
): Promise<void> {
  const { store } = studio;
  const { card } = store.getState();
  const document = currentDocument(store.getState());
  if (!card || !document) return;
  // Filled inside the work below. If it is still empty afterwards, there is nothing to place.
  let assetId = '';
  await workOnCard(studio, async () => {
    assetId = await upload(card.id, image.uri, image.mime, kind);
  });
  // The picture belongs to the card it was uploaded for and must not land on one opened since.
  if (!assetId || store.getState().card?.id !== card.id) return;

  const { width, height } = document.dimensions;
  const isBackground = kind === 'background';
  // A background starts at the corner and takes the full size of the card, cropped if need be.
  // Other pictures are shown whole in a box of 250 by 250 at 40, 90.
  const isAdded = await addToSide(studio, 'add-image', {
    assetId,
    ...(isBackground
      ? { x: 0, y: 0, width, height, imageFit: 'cover' }
      : { x: 40, y: 90, width: 250, height: 250, imageFit: 'contain' }),
  });
  if (isAdded && isBackground) {
    // Read again, because the new element is only in the document that came back with the last
    // step.
    const face = currentFace(store.getState());
    const added = face?.elements.find(
      (element) => element.kind === 'image' && element.assetId === assetId,
    );
    // The first visible layer is taken as the lowest. The picture moves there unless it is in it
    // already, and then goes to index 0.
    const lowest = face?.layers.find(({ visible }) => visible)?.id;
    if (added && lowest && lowest !== added.layerId) {
      await runSideOperation(studio, 'move-to-layer', { elementId: added.id, layerId: lowest });
    }
    if (added) await runSideOperation(studio, 'reorder', { elementId: added.id, toIndex: 0 });
  }
  if (kind === 'logo') {
    // The palette is an extra: if it can't be had, the logo stays on the card.
    const logoPalette = await assetPalette(assetId).catch(() => null);
    const isStillOpen = store.getState().card?.id === card.id;
    if (logoPalette?.suggested && isStillOpen) store.setState({ logoPalette });
  }
}

const assetIdsOf = (document: BcgCardDocument | undefined): string[] =>
  cardSides.flatMap((side) =>
    (document?.faces[side].elements ?? []).flatMap((element) =>
      element.kind === 'image' && element.assetId ? element.assetId : [],
    ),
  );

/** Fetches each picture of the open card once. Returns how to stop that. */
export function followPictures({ store }: Studio): () => void {
  // Ids on their way, so that a further change of the document during a fetch doesn't ask for them
  // twice.
  const asked = new Set<string>();
  return store.subscribe((state, previous) => {
    const document = currentDocument(state);
    // Compared by identity, so a state change that leaves the document object alone ends here.
    if (!document || document === currentDocument(previous)) return;
    for (const id of assetIdsOf(document)) {
      if (state.imageUris[id] || asked.has(id)) continue;
      asked.add(id);
      imageDataUri(id).then(
        (uri) => {
          asked.delete(id);
          // Opening another card empties the list.
          if (!assetIdsOf(currentDocument(store.getState())).includes(id)) return;
          store.setState(({ imageUris }) => ({ imageUris: { ...imageUris, [id]: uri } }));
        },
        // The frame of the missing picture stays, and the next change asks again.
        () => asked.delete(id),
      );
    }
  });
}

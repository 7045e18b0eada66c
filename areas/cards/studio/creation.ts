/*
 * Creates cards from a template, from company details or from finished pictures, all through
 * create. That builds the document, creates the card on the server, adds and saves the pictures,
 * refreshes the list and opens the result. Pictures need an existing card to be uploaded to, so
 * they come second. If they fail, the card opens as it was first created and the person is told
 * what is missing.
 */
import type { BcgCardDocument, CardSide } from '@/contract/cards/document';
import type { BcgEditorOperation, SideOperations } from '@/contract/cards/editor';
import type { AssetKind, BcgCardRecord } from '@/contract/cards/records';
import type { PickedImage } from '@/platform/media/imageLibrary';
import type { BcgBusinessDetails } from '../company/details';
import {
  companyLogoSlot,
  createStructuredBusinessCard,
  createUploadedCardShell,
} from '../company/structuredCard';
import { createCard, editor, save, step } from '../service/cards';
import { upload } from '../service/images';
import { showCard } from './library';
import { createOnce, type Studio, tell, whileOpening } from './studio';

/**
 * The asset id is left out because it exists only after the upload.
 */
interface NewPicture extends Omit<SideOperations['add-image'], 'assetId'> {
  side: CardSide;
  image: PickedImage;
  kind: AssetKind;
}

/**
 * Creates a card with its pictures and opens it. Once the card is there it is opened whatever
 * happens to the pictures. Returns whether it is there.
 */
async function create(
  studio: Studio,
  build: () => BcgCardDocument,
  pictures: NewPicture[] = [],
  partialFailure = '',
): Promise<boolean> {
  let isCreated = false;
  await whileOpening(studio, async () => {
    // Built in here, so that an error thrown by build reaches whileOpening like that of a request.
    const document = build();
    // The picture addresses count as content too: two uploads with the same label but other
    // pictures are not the same card.
    const content = [document, pictures.map(({ image }) => image.uri)];
    let card = await createOnce(studio, content, (id) => createCard(document, id));
    // Set before the pictures, the refresh and the opening, so the result tells whether the card
    // exists and not whether those went well.
    isCreated = true;
    let missing = '';
    try {
      if (pictures.length) card = await addPictures(card.id, pictures);
    } catch {
      // The variable card still holds the record from createOnce, as the assignment above never
      // took place.
      missing = partialFailure;
    }
    await studio.cards.refresh();
    await showCard(studio, card);
    if (missing) tell(studio, missing);
  });
  return isCreated;
}

/**
 * One picture after another, because each step must name the edit revision that the one before
 * returned. If the session starts at 4 and the first step answers 5, the second is sent with 5. A
 * failure on the way rejects before the save.
 */
async function addPictures(cardId: string, pictures: NewPicture[]): Promise<BcgCardRecord> {
  let { editRevision } = (await editor(cardId)).session;
  for (const { image, kind, ...place } of pictures) {
    const assetId = await upload(cardId, image.uri, image.mime, kind);
    const operation: BcgEditorOperation = { action: 'add-image', assetId, ...place };
    ({ editRevision } = (await step(cardId, editRevision, operation)).session);
  }
  return (await save(cardId, editRevision)).card;
}

export const createFromTemplate = (studio: Studio, document: BcgCardDocument) =>
  create(studio, () => document);

/**
 * Without a logo the list of pictures is empty, so the message about the failed upload can't
 * appear.
 */
export const createCompanyCard = (
  studio: Studio,
  details: BcgBusinessDetails,
  logo: PickedImage | null,
) =>
  create(
    studio,
    () => createStructuredBusinessCard(details, Boolean(logo)),
    logo
      ? [
          {
            side: 'front',
            image: logo,
            kind: 'logo',
            ...companyLogoSlot(details.companyPlacement),
            imageFit: 'contain',
          },
        ]
      : [],
    'Your private company draft was created, but the logo could not finish uploading. Add it using the Logo tool in the editor.',
  );

/** A finished design as it is: its pictures cover both sides. */
export const createExistingCard = (
  studio: Studio,
  label: string,
  front: PickedImage,
  back: PickedImage | null,
) => {
  // The contain fit keeps the whole design in sight where cover could crop its edges.
  const cover = { x: 0, y: 0, width: 1050, height: 600, imageFit: 'contain' } as const;
  const picture = (side: CardSide, image: PickedImage): NewPicture => ({
    side,
    image,
    kind: 'background',
    ...cover,
  });
  return create(
    studio,
    () => createUploadedCardShell(label),
    [picture('front', front), ...(back ? [picture('back', back)] : [])],
    'Your private upload slot was created. One or more images could not finish uploading; retry with the Background image tool on the missing side.',
  );
};

import { type BcgCardDocument, cardSides } from '../../../../contract/cards/document';
import { Refusal } from '../../area';
import { type Database, imageUrisOf } from '../cardStore';
import { renderPdf, renderPng } from './render';

/** The card as a file: one side as a picture, or one or both as pages. */
export async function renderedCard(
  database: Database,
  design: BcgCardDocument,
  format: string,
  side: string,
): Promise<{ file: Uint8Array<ArrayBuffer>; type: string }> {
  const sides = cardSides.filter((name) => name === side || side === 'both');
  const [first] = sides;
  if (!first) throw new Refusal(422, 'no_side', 'Choose a side of the card.');
  const images = await imageUrisOf(database, design);
  const isPdf = format === 'pdf';
  const file = isPdf
    ? await renderPdf(design, sides, images)
    : await renderPng(design, first, images);
  return { file: new Uint8Array(file), type: isPdf ? 'application/pdf' : 'image/png' };
}

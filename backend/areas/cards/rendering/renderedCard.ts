import type { SentFile } from '../../../../contract/api';
import {
  type BcgCardDocument,
  type CardSide,
  cardSides,
} from '../../../../contract/cards/document';
import { type Database, imageUrisOf } from '../cardStore';
import { drawn } from './drawn';

/** The card as a file: one side as a picture, or one or both as pages. */
export async function renderedCard(
  database: Database,
  /** Who wants to see it. */
  me: string,
  design: BcgCardDocument,
  format: 'png' | 'pdf',
  side: CardSide | 'both',
): Promise<SentFile> {
  const images = await imageUrisOf(database, design);
  if (format === 'pdf') {
    const sides = side === 'both' ? cardSides : [side];
    return { bytes: await drawn(me, 'pdf', design, sides, images), type: 'application/pdf' };
  }
  const picture = await drawn(me, 'png', design, side === 'both' ? 'front' : side, images);
  return { bytes: picture, type: 'image/png' };
}

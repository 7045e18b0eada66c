import { BCG_ID_PATTERN } from '../../../contract/cards/document';
import { Refusal } from '../area';

/** The id in the path. What can't be one is unknown. */
export function idOf({ text }: { text: (name: 'id') => string }): string {
  const id = text('id');
  if (!BCG_ID_PATTERN.test(id)) throw new Refusal(404, 'not_found', 'This was not found.');
  return id;
}

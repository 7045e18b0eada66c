import { BCG_ID_PATTERN } from '@/contract/cards/document';
import { BCG_AVAILABLE } from '../service/transport';

/** Whether there is any point in asking the server for this contact's card. */
export const allowBcgContactQuery = (
  me: string,
  contactId: string,
  isBlocked: boolean,
  isEnded: boolean,
): boolean =>
  BCG_AVAILABLE &&
  BCG_ID_PATTERN.test(me) &&
  BCG_ID_PATTERN.test(contactId) &&
  me !== contactId &&
  !isBlocked &&
  !isEnded;

import { storedJson } from '@/base/storage/storedKey';
import type { LocalContact, ReturningContact } from './contacts/localContacts';
import type { LocalBlockState } from './relationships/localBlocks';
import type { LocalRelationshipState } from './relationships/localStates';
import type { LocalTerminationCutoff } from './relationships/terminationCutoffs';

// One of each per person who uses the phone.
export const contactsKey = storedJson<LocalContact[]>(
  'orvanta:contacts:v1:',
  'account',
  'contacts',
);
export const deletedContactsKey = storedJson<string[]>('orvanta:contacts:deleted:v1:', 'account');
export const returningContactsKey = storedJson<ReturningContact[]>(
  'orvanta:contacts:returning:v1:',
  'account',
);
/** Acceptances that were already handled. */
export const acceptedRequestsKey = storedJson<string[]>(
  'orvanta:contacts:accepted-processed:v1:',
  'account',
);
export const relationshipStatesKey = storedJson<LocalRelationshipState[]>(
  'orvanta:contacts:relationship-state:v1:',
  'account',
);
export const blocksKey = storedJson<LocalBlockState[]>(
  'orvanta:relationship:blocks:v1:',
  'account',
);

/** One for each contact whose relationship the person has terminated. */
export const terminationCutoffKey = storedJson<LocalTerminationCutoff>(
  'orvanta:relationship:terminated-local:v1:',
  'account',
);

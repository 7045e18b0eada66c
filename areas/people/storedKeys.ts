import { storedJson } from '@/base/storage/storedKey';
import type { LocalContact } from './contacts/contactRecords';

/** A former contact with a new account, not connected again yet. */
export interface ReturningContact {
  historicalOvUserId: string;
  currentOvUserId: string;
  name: string;
  /** What the former contact was called here: the number may belong to a stranger now. */
  formerName?: string;
  phone: string;
  avatar: string;
  detectedAt: number;
  status: 'returned_pending_relink' | 'resync_requested';
}

/** A temporary block by this phone's user. */
export interface LocalBlockState {
  contactOvUserId: string;
  blockId: string;
  blockedUntil: number;
  durationMinutes: number;
}

export type EndedState = 'disconnected' | 'terminated' | 'counterpart_deleted';

/** A relationship that the other person has ended. */
export interface LocalRelationshipState {
  contactOvUserId: string;
  relationshipId: string;
  state: EndedState;
  indicator?: string;
  message: string;
  updatedAt: number;
}

/** Everything from a person up to this time is hidden on this phone. */
export interface LocalTerminationCutoff {
  relationshipId: string | null;
  terminatedAt: number;
}

// Each person who uses the phone has entries of their own.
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

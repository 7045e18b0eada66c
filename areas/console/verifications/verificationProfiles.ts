import { firstOf, firstText, timeOf } from '@/base/fields';
import { type DocumentRow, type Listen, liveList, wholeTable } from '../liveList';

export const profilesTable = 'wallet_verification_profiles';

/** Whose profile it is. */
export const userOf = (profile: DocumentRow): string => firstText(profile, 'uid', 'id');

const changedAt = (profile: DocumentRow) =>
  timeOf(firstOf(profile, 'updatedAt', 'verifiedAt')) || 0;

const latestFirst = (one: DocumentRow, next: DocumentRow) => changedAt(next) - changedAt(one);

export const listenForVerificationQueue: Listen<DocumentRow> = (onList, onError) =>
  wholeTable(profilesTable, latestFirst)(onList, (error) => {
    console.warn('[CommandCenter] verification queue listener failed:', error);
    onError(error);
  });

export const verificationQueue = liveList(
  listenForVerificationQueue,
  'Could not load verification queue',
);

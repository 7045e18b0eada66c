import { firstOf, firstText, timeOf } from '@/base/fields';
import { deskReaders } from '@/contract/staffRoles';
import { type DocumentRow, type Listen, liveList, wholeTable } from '../liveList';

export const profilesTable = 'wallet_verification_profiles';

/** Whose profile it is. */
export const userOf = (profile: DocumentRow): string => firstText(profile, 'uid', 'id');

const changedAt = (profile: DocumentRow) =>
  timeOf(firstOf(profile, 'updatedAt', 'verifiedAt')) || 0;

const oldestFirst = (one: DocumentRow, next: DocumentRow) => changedAt(one) - changedAt(next);

/** What the bank has confirmed needs nobody, unless it is held. */
export function needsDecision(profile: DocumentRow): boolean {
  const { commandCenterStatus: status, latestAccountId, decidedAccountId } = profile;
  if (status === 'held' || status === 'more_info_requested') return true;
  if (status === 'approved' || profile.personalAccountVerified === true) return false;
  return status !== 'rejected' || latestAccountId !== decidedAccountId;
}

export const listenForVerificationQueue: Listen<DocumentRow> = (onList, onError) =>
  wholeTable(profilesTable, oldestFirst)(onList, (error) => {
    console.warn('[CommandCenter] verification queue listener failed:', error);
    onError(error);
  });

export const verificationQueue = liveList(
  listenForVerificationQueue,
  'Could not load verification queue',
  { readers: deskReaders.verifications, isOpen: needsDecision },
);

/*
 * Keeps the verification desk's queue and its counts up to date. Both are live lists that follow
 * the same table and load their rows through a server procedure, so they differ only in what they
 * load and which rows stay open. The small helpers read a profile's owner and account for other
 * code.
 */
import { firstText } from '@/base/fields';
import { deskReaders } from '@/contract/staffRoles';
import {
  countVerifications,
  listVerifications,
  type VerificationProfile,
} from '@/contract/verificationDesk';
import { followTable } from '@/server/documents';
import { runProcedure } from '@/server/runProcedure';
import { type DocumentRow, type Listen, liveList } from '../liveList';

export const profilesTable = 'wallet_verification_profiles';

/** Whose profile it is. */
export const userOf = (profile: DocumentRow): string => firstText(profile, 'uid', 'id');

/**
 * Takes the name and the loader first and returns the function that liveList calls with its
 * callbacks. The name keeps the two followers apart: 'queue' becomes durvane_verification_queue.
 */
const followProfiles =
  <Row>(name: string, load: () => Promise<Row[]>): Listen<Row> =>
  (onList, onError) =>
    followTable(profilesTable, `durvane_verification_${name}`, load, onList, (error) => {
      // Logged with the follower's name, as the message for staff is the same for both lists. The
      // error is still passed on.
      console.warn(`[CommandCenter] verification ${name} listener failed:`, error);
      onError(error);
    });

const failure = 'Could not load verification queue';
const readers = deskReaders.verifications;

/** So many are loaded of those that wait. */
const longestQueue = 500;

export const verificationQueue = liveList<VerificationProfile>(
  followProfiles('queue', () => runProcedure(listVerifications, {})),
  failure,
  { readers, isOpen: ({ needsDecision }) => needsDecision, max: longestQueue },
);

/** Over all profiles, of which only some are loaded. */
export const verificationCounts = liveList(
  followProfiles('counts', () => runProcedure(countVerifications, {})),
  failure,
  { readers },
);

/** "Zuma Bank …6789" */
export const accountOf = (profile: VerificationProfile): string =>
  [firstText(profile, 'latestBankName'), profile.latestAccountEnd && `…${profile.latestAccountEnd}`]
    .filter(Boolean)
    .join(' ');

/*
 * Records which businesses a client follows, as one row for each pair of client and shop. The
 * `followed` map serves both ways: `rowOf` builds the row from it, with `payload` beside the
 * columns, and `followedOf` reads columns and `payload` back. The id made on following is the one
 * that `unfollowBusiness` takes.
 */
import { type Fields, fieldsOf } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';
import { filled, mapFields, type RecordOf, rowOf, sameNames } from '../mapping/choices';
import { listRows, removeRow, saveRow } from '../mapping/rows';
import type { TailorIdentity } from './tailorIdentity';

/** The businesses that a client follows. */
const table = 'brovik_following_businesses';

const followed = {
  id: filled('id').or(''),
  ...sameNames({
    ...{ clientUid: '', businessUid: '', shopId: '', businessName: '' },
    ...{ businessPhone: '', businessAddress: '', businessCategory: '' },
  }),
  businessLogoUri: filled('business_logo_uri', '.businessLogoUri').change(sharedPicture),
};

export type FollowedBusiness = RecordOf<typeof followed>;

const followedOf = (row: Fields): FollowedBusiness =>
  mapFields(followed, row, fieldsOf(row.payload));

export async function listFollowedBusinesses(
  clientUid: string,
  limit = 50,
): Promise<FollowedBusiness[]> {
  // The client may stand in either of the two columns.
  const either = { columns: ['client_uid', 'follower_uid'], is: clientUid };
  return (await listRows(table, { either, newest: 'updated_at_ms', limit })).map(followedOf);
}

export async function followTailor(
  clientUid: string,
  tailor: Pick<TailorIdentity, 'businessUid' | 'shopId'> & Partial<TailorIdentity>,
): Promise<FollowedBusiness> {
  // The same client and shop give the same id, so c1 and S9 are follow_c1_S9 each time, and
  // following again doesn't make a second id.
  const id = `follow_${clientUid}_${tailor.shopId}`;
  const now = Date.now();
  // The list is sorted by `updated_at_ms`, so a business that was just followed comes first.
  const times = { followed_at_ms: now, created_at_ms: now, updated_at_ms: now };
  const row = rowOf(followed, { ...tailor, id, clientUid }, 'payload');
  return followedOf(await saveRow(table, { ...row, ...times }));
}

export const unfollowBusiness = (followId: string): Promise<void> =>
  removeRow(table, { id: followId });

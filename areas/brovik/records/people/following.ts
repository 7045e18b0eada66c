import { type Fields, fieldsOf } from '@/base/fields';
import { sharedPicture } from '@/server/storageDownloads';
import { columnsEach, fieldsEach, filled, mapFields, type RecordOf } from '../mapping/choices';
import { listRows, removeRow, saveRow } from '../mapping/rows';

/** The businesses that a client follows. */
const table = 'brovik_following_businesses';

const copyFirst = (name: string, column: string) => filled(`.${name}`, column).or('');

const followed = {
  ...fieldsEach('id followId clientUid followerUid businessUid tailorUid ownerUid', copyFirst),
  ...fieldsEach('shopId stableShopId tailorId businessId businessName businessPhone', copyFirst),
  ...fieldsEach('businessAddress businessEmail businessCategory businessCountry', copyFirst),
  ...fieldsEach('ownerName status source', copyFirst),
  businessLogoUri: copyFirst('businessLogoUri', 'business_logo_uri').change(sharedPicture),
  shopName: filled('.shopName', 'business_name').or(''),
  followedAt: filled<number>('.followedAt', 'followed_at_ms'),
  createdAt: filled<number>('.createdAt', 'created_at_ms'),
  updatedAt: filled<number>('.updatedAt', 'updated_at_ms'),
};

export type FollowedBusiness = RecordOf<typeof followed>;

const followedOf = (row: Fields): FollowedBusiness =>
  mapFields(followed, row, fieldsOf(row.payload));

const client = filled('clientUid', 'followerUid', 'uid');
const business = filled('businessUid', 'tailorUid', 'ownerUid');
const shop = filled('shopId', 'stableShopId', 'tailorId', 'businessId').change(
  (id) => id && String(id).toUpperCase(),
);

const timeOrNow = (name: string) => filled<number>(name).change((time) => time ?? Date.now());

const followedRow = {
  client_uid: client,
  follower_uid: client,
  ...columnsEach('businessUid tailorUid ownerUid', () => business),
  ...columnsEach('shopId stableShopId tailorId businessId', () => shop),
  business_name: filled('businessName', 'shopName', 'name'),
  ...columnsEach('businessPhone businessAddress businessEmail businessCategory', (name) =>
    filled(name),
  ),
  ...columnsEach('businessCountry', (name) => filled(name)),
  business_logo_uri: filled('businessLogoUri', 'cardImageUri', 'logoUri'),
  owner_name: filled('ownerName', 'tailorName'),
  status: filled('status').or('following'),
  source: filled('source').or('follow_business'),
  followed_at_ms: timeOrNow('followedAt'),
  created_at_ms: timeOrNow('createdAt'),
  updated_at_ms: timeOrNow('updatedAt'),
};

export async function listFollowedBusinesses(
  clientUid: string,
  limit = 50,
): Promise<FollowedBusiness[]> {
  const either = { columns: ['client_uid', 'follower_uid'], is: clientUid };
  return (await listRows(table, { either, newest: 'updated_at_ms', limit })).map(followedOf);
}

interface Follow {
  clientUid: string;
  businessId: string;
  businessUid?: string;
  businessName?: string;
  businessPhone?: string;
  businessAddress?: string;
  businessLogoUri?: string;
  stableShopId?: string;
  metadata?: Fields;
}

export async function upsertFollowedBusiness(follow: Follow): Promise<FollowedBusiness | null> {
  const { clientUid, businessId, stableShopId } = follow;
  if (!clientUid || !businessId) return null;
  const id = `follow_${clientUid}_${businessId}`;
  const fields = {
    ...follow,
    id,
    followId: id,
    shopId: stableShopId || businessId,
    stableShopId: stableShopId || businessId,
    status: 'following',
    source: 'business_card_accepted',
    updatedAt: Date.now(),
  };
  const row = { ...mapFields(followedRow, fields), id, follow_id: id, payload: fields };
  return followedOf(await saveRow(table, row));
}

export const unfollowBusiness = (followId: string): Promise<void> =>
  removeRow(table, { id: followId });

import type { Fields } from '@/base/fields';
import { filled, isoNow, mapFields, type RecordOf } from '../mapping/choices';
import { leaveRow, listRows, removeRow, saveRow } from '../mapping/rows';
import { withAvatars } from './avatars';

/** Each business's book of clients and colleagues. */
const table = 'brovik_contacts';

const photo = filled('photo').or('');

const client = {
  id: filled('id').or(''),
  fullName: filled('name').or(''),
  clientName: filled('name').or(''),
  phone: filled('phone').or(''),
  clientPhone: filled('phone').or(''),
  /** Only clients who use Orvanta have one. */
  clientUid: filled('uid').or(''),
  photoUri: photo,
  avatar: photo,
  image: photo,
  type: filled('contact_type').or('Client'),
  kind: filled('contact_type')
    .or('Client')
    .change((type) => type.toLowerCase()),
};

export type BrovikClient = RecordOf<typeof client> & Fields;

const clientOf = (row: Fields): BrovikClient => ({ ...row, ...mapFields(client, row) });

const clientRow = {
  contact_type: filled('type', 'contact_type', 'kind').or('Client'),
  name: filled('name', 'fullName', 'clientName', 'displayName').or(''),
  phone: filled('phone', 'clientPhone').or(''),
  photo: filled('photo', 'photoUri', 'avatar'),
  uid: filled('uid', 'clientUid', 'sourceClientUid'),
  measurements: filled<unknown>('measurements'),
  job_history: filled<unknown>('jobHistory', 'job_history'),
  metadata: filled<Fields>('metadata').or({}),
  source: filled('source'),
  source_card_id: filled('sourceCardId', 'source_card_id'),
  shop_id: filled('shopId', 'shop_id'),
  updated_at: isoNow,
};

export async function listBrovikClients(tailorUid: string, limit = 200): Promise<BrovikClient[]> {
  const where = { tailor_uid: tailorUid };
  const rows = await listRows(table, { where, newest: 'updated_at', limit });
  return withAvatars(
    rows.map(clientOf),
    ({ clientUid }) => clientUid,
    (avatar) => ({ photo: avatar, photoUri: avatar, avatar, image: avatar }),
  );
}

/** Only the columns are stored: other fields belong into `metadata`. Returns the row. */
export async function upsertBrovikClient(
  tailorUid: string,
  id: string,
  fields: Fields = {},
): Promise<Fields | null> {
  if (!tailorUid || !id) return null;
  const row = { ...mapFields(clientRow, fields), id, tailor_uid: tailorUid };
  // Two businesses may have the same client.
  return saveRow(table, row, 'tailor_uid,id');
}

/** How clients who keep a business's card get into its book, which they can't read. */
export const enterClientBook = (tailorUid: string, client: Fields & { uid: string }) =>
  leaveRow(
    table,
    { ...mapFields(clientRow, client), id: `${tailorUid}_${client.uid}`, tailor_uid: tailorUid },
    'tailor_uid,id',
  );

export const deleteBrovikClient = (tailorUid: string, id: string): Promise<void> =>
  removeRow(table, { id, tailor_uid: tailorUid });

/*
 * Supplies the rows and the two decisions of a review panel for uploaded portraits. Pending rows
 * carry the actions, and both end in the same status update. Approval first copies the picture
 * from the pending bucket to the avatars bucket and links it to the person, while a rejection just
 * stores the status and the reason.
 */
import { serviceRole } from '../../hosted/database';
import type { Backend, DevPanel, DevRow } from '../area';

interface PortraitRow {
  id: string;
  userId: string;
  name: string;
  path: string;
  contentType: string;
  status: string;
}

/**
 * The quotes keep the capital letters of userId and contentType, which Postgres would otherwise
 * fold to lower case.
 */
const select = `select portrait_id as id, user_id as "userId", display_name as name,
    storage_path as path, content_type as "contentType", quorel_portraits.status
  from quorel_portraits join ov_users on ov_users.id = user_id`;

const decisions: DevRow['actions'] = {
  approve: 'Approve',
  reject: { label: 'Reject…', asks: 'Reason', example: 'The face is not clear.' },
};

async function listPortraits({ database }: Backend): Promise<DevRow[]> {
  const portraits = await database.query<PortraitRow>(
    `${select} order by quorel_portraits.created_at desc limit 50`,
  );
  return portraits.map(({ id, name, status }) => ({
    key: id,
    title: name || 'Without a name',
    details: status,
    actions: status === 'pending' ? decisions : undefined,
  }));
}

const decide = ({ database }: Backend, id: string, status: string, reason = '') =>
  database.query(
    'update quorel_portraits set status = $2, review_reason = $3 where portrait_id = $1',
    [id, status, reason],
  );

/** Only now may others see the picture. */
async function approve(
  backend: Backend,
  id: string,
  _text: string,
  address: string,
): Promise<void> {
  const { database, files } = backend;
  const [portrait] = await database.query<PortraitRow>(
    `${select} where portrait_id = $1 and quorel_portraits.status = 'pending'`,
    [id],
  );
  // An unknown id and a portrait already decided both end here, so a second approval stops before
  // it touches a file or the profile.
  if (!portrait) throw new Error('This portrait no longer waits for a review.');
  const { path, userId, contentType } = portrait;
  const bytes = await files.read(
    await files.findForAnyone({ bucket: 'quorel-pending', name: path }),
  );
  const upload = { bytes, mimetype: contentType, cacheControl: '3600' };
  await files.save(serviceRole, { bucket: 'avatars', name: path }, upload, true);
  await database.query('update ov_users set photo_url = $2 where id = $1', [
    userId,
    `${address}/storage/v1/object/public/avatars/${path}`,
  ]);
  // The status changes last: if the copy or the profile update fails, the portrait stays pending
  // and keeps its actions in the list.
  await decide(backend, id, 'approved');
}

export const portraitsPanel: DevPanel = {
  id: 'portraits',
  title: 'Portraits',
  hint: 'The office decides which photographs people may show to everybody.',
  rows: listPortraits,
  actions: {
    approve,
    reject: (backend, id, reason) => decide(backend, id, 'rejected', reason),
  },
};

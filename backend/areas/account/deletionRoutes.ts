import type { Hono } from 'hono';

import { deleteAccount } from '../../../contract/account';
import { serviceRole } from '../../hosted/database';
import { type Backend, Refusal } from '../area';
import { answerSignedIn } from '../request';

/** In these, each person has a folder. */
const personalBuckets = ['avatars', 'quorel-pending', 'ov-hv-evidence'];

/** Everything of the person's own goes. Others keep what was shared with them. */
export function addDeletionRoutes(router: Hono, { database, files }: Backend): void {
  const answer = answerSignedIn(router, database);
  answer(deleteAccount, async ({ me, fields }) => {
    if (fields.confirm !== true) {
      throw new Refusal(400, 'not_confirmed', 'The deletion has not been confirmed.');
    }
    // The account goes last: without it nobody could repeat what has failed.
    for (const bucket of personalBuckets) {
      const own = await files.list(serviceRole, bucket, `${me}/`);
      await files.remove(
        serviceRole,
        bucket,
        own.map(({ name }) => name),
      );
    }
    await database.query('delete from ov_users where id = $1', [me]);
    return {};
  });
}

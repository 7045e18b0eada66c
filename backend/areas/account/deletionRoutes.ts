import type { Hono } from 'hono';

import { deleteAccount } from '../../../contract/account';
import { type Backend, Refusal } from '../area';
import { answerSignedIn } from '../request';

/** Others keep their own copies of what was shared. Everything of the person's own goes. */
export function addDeletionRoutes(router: Hono, { database }: Backend): void {
  const answer = answerSignedIn(router, database);
  answer(deleteAccount, async ({ me, fields }) => {
    if (fields.confirm !== true) {
      throw new Refusal(400, 'not_confirmed', 'The deletion has not been confirmed.');
    }
    await database.query('delete from ov_users where id = $1', [me]);
    return {};
  });
}

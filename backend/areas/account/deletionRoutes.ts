import { deleteAccount } from '../../../contract/account';
import { serviceRole } from '../../hosted/database';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

/** In these, each person has a folder. */
const personalBuckets = ['avatars', 'quorel-pending', 'ov-hv-evidence', 'brovik-looks'];

/** Everything of the person's own goes. Others keep what was shared with them. */
export function answerDeletion(answer: Answer, { database, files }: Backend): void {
  answer(deleteAccount, async (_request, { me }) => {
    const [wallet] = await database.query<{ refusal: string | null }>(
      'select money_left($1) as refusal',
      [me],
    );
    if (wallet?.refusal) throw new Refusal(409, 'money_left', wallet.refusal);
    // The account goes last: without it nobody could repeat what has failed.
    for (const bucket of personalBuckets) {
      const own = await files.list(serviceRole, bucket, `${me}/`);
      await files.remove(
        serviceRole,
        bucket,
        own.map(({ name }) => name),
      );
    }
    await database.query('select delete_account($1)', [me]);
  });
}

import { deleteAccount, openAffairs } from '../../../contract/account';
import { serviceRole } from '../../hosted/database';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

/** In these, each person has a folder. */
const personalBuckets = [
  'avatars',
  'quorel-pending',
  'ov-hv-evidence',
  'brovik-looks',
  'brovik-catalog',
];

/** Everything of the person's own goes. Others keep what was shared with them. */
export function answerDeletion(answer: Answer, { database, files }: Backend): void {
  const requireEmptyWallet = async (me: string) => {
    const [wallet] = await database.query<{ refusal: string | null }>(
      'select money_left($1) as refusal',
      [me],
    );
    if (wallet?.refusal) throw new Refusal(409, 'money_left', wallet.refusal);
  };

  // Whoever can't leave yet reads it before they are asked whether they want to.
  answer(openAffairs, async (_request, { me }) => {
    await requireEmptyWallet(me);
    const [open] = await database.query<{ affairs: string[] }>(
      'select open_affairs($1) as affairs',
      [me],
    );
    return { affairs: open?.affairs ?? [] };
  });

  answer(deleteAccount, async (_request, { me, session }) => {
    await requireEmptyWallet(me);
    // The account goes last: without it nobody could repeat what has failed.
    for (const bucket of personalBuckets) {
      const own = await files.list(serviceRole, bucket, `${me}/`);
      await files.remove(
        serviceRole,
        bucket,
        own.map(({ name }) => name),
      );
    }
    const pictures = await database.query<{ name: string }>(
      'select name from pictures_of_business($1) name',
      [me],
    );
    await files.remove(
      serviceRole,
      'chat-media',
      pictures.map(({ name }) => name),
    );
    // In the person's name: others read who has ended what they shared.
    const leaver = { ...serviceRole, headers: { 'x-orvanta-session': session.token } };
    await database
      .as(leaver, ({ query }) => query('select delete_account($1)', [me]))
      .catch((error: { code?: string; message: string }) => {
        throw error.code === 'PT409' ? new Refusal(409, 'money_left', error.message) : error;
      });
  });
}

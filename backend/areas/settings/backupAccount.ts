/*
 * Lets a person prove that an e-mail address or a cloud account is theirs, and mails backups to a
 * proven address. For e-mail, `requestEmailCode` stores the digest of a code and mails the code
 * itself, then `verifyEmail` compares the two and sets the account to connected. `sendEmailBackup`
 * needs that status. The routes only read and update `ov_backup_accounts`, so the account has to
 * be chosen there first.
 */
import { randomInt } from 'node:crypto';

import {
  requestEmailCode,
  sendEmailBackup,
  verifyAccount,
  verifyEmail,
} from '../../../contract/backup';
import { type CloudName, emailOf } from '../../dev/clouds/accounts';
import type { Answer } from '../answer';
import { type Backend, Refusal } from '../area';

/**
 * A new code sets the attempts back to 0, so the two limits work together: five codes with five
 * attempts each allow 25 guesses among a million codes.
 */
const maxAttempts = 5;
const maxSent = 5;

/**
 * The person's id is signed along with the code, so the same code gives another digest for
 * somebody else. Both routes have to build exactly this text, or no code would ever match.
 */
const codeDigest = ({ vault }: Backend, userId: string, code: string) =>
  vault.sign(`backup email ${userId} ${code}`);

/** The address that the person wants backups to go to. */
async function backupAddress(
  { database }: Backend,
  userId: string,
  status?: 'connected',
): Promise<string> {
  // Without a status the last condition is always true, so a code can go to an address that isn't
  // connected yet.
  const [account] = await database.query<{ email: string }>(
    `select email from ov_backup_accounts
     where user_id = $1 and provider = 'email' and email is not null
       and ($2::text is null or status = $2)`,
    [userId, status ?? null],
  );
  if (account) return account.email;
  throw new Refusal(409, 'no_backup_email', 'No e-mail address is connected for backups.');
}

/** Proves that the person has the account at the cloud which they have named. */
async function verifyOwner(
  { database, vault }: Backend,
  me: string,
  cloud: CloudName,
  accessToken: string,
): Promise<void> {
  // The update is also the check: it returns no row if this cloud wasn't chosen, or if the chosen
  // address isn't the one that `emailOf` reads from the token.
  const [connected] = await database.query(
    `update ov_backup_accounts set status = 'connected'
     where user_id = $1 and provider = $2 and (email is null or email = $3) returning 1`,
    [me, cloud, emailOf(vault, cloud, accessToken)],
  );
  if (connected) return;
  throw new Refusal(409, 'other_account', 'This is not the account that was chosen for backups.');
}

/** The edge function "ov-backup-account". */
export function answerBackupAccount(answer: Answer, backend: Backend): void {
  const { database, mail } = backend;

  answer(requestEmailCode, async (_request, { me }) => {
    const email = await backupAddress(backend, me);
    // `randomInt` gives 0 to 999,999, and the padding keeps six digits: 42 becomes '000042'.
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    // Limited, so that nobody can flood another person's mailbox.
    const [challenge] = await database.query<{ id: string }>(
      `insert into ov_backup_email_codes as latest (user_id, email, digest) values ($1, $2, $3)
       on conflict (user_id) do update set
         id = excluded.id, email = excluded.email, digest = excluded.digest, attempts = 0,
         sent_at = now(),
         sent = case when latest.first_sent_at < now() - interval '1 hour' then 1
           else latest.sent + 1 end,
         first_sent_at = case when latest.first_sent_at < now() - interval '1 hour' then now()
           else latest.first_sent_at end
       where latest.sent < $4 or latest.first_sent_at < now() - interval '1 hour'
       returning id`,
      [me, email, codeDigest(backend, me, code), maxSent],
    );
    // No row comes back when the limit is reached, and the stored code then stays as it was. After
    // a restart at 1, four more codes raise `sent` to 5 and the next is refused, until an hour has
    // passed since the first.
    if (!challenge) {
      throw new Refusal(429, 'too_many_codes', 'Too many codes were sent. Try again in an hour.');
    }
    mail.send({
      to: email,
      subject: 'Your Orvanta backup code',
      text: `${code} proves that Orvanta may send backups to this address. It is valid for 10 minutes. If you did not ask for it, ignore this e-mail.`,
    });
    // There is one row for each person, and a new code replaces its id. An earlier `challengeId`
    // therefore stops working at once.
    return { challengeId: challenge.id, email };
  });

  answer(verifyEmail, async ({ challengeId, code }, { me }) => {
    // Counted before comparing, or simultaneous guesses would get around the limit.
    const [tried] = await database.query<{ email: string; isRight: boolean }>(
      `update ov_backup_email_codes set attempts = attempts + 1
       where user_id = $1 and id::text = $2 and attempts < $3
         and sent_at > now() - interval '10 minutes'
       returning email, digest = $4 as "isRight"`,
      [me, challengeId, maxAttempts, codeDigest(backend, me, code)],
    );
    // This covers an unknown id, a code older than ten minutes and one whose five attempts are
    // used up; the answer doesn't tell them apart.
    if (!tried) {
      throw new Refusal(410, 'code_expired', 'This code is no longer valid. Ask for a new one.');
    }
    // The attempt is already counted here, also for a right code, so repeating a right one uses up
    // the limit as well.
    if (!tried.isRight) {
      throw new Refusal(400, 'wrong_code', 'This code is not correct. Check it and try again.');
    }
    // The code stays valid for its time: the phone sends it again when the answer got lost.
    const [connected] = await database.query(
      `update ov_backup_accounts set status = 'connected'
       where user_id = $1 and provider = 'email' and email = $2 returning 1`,
      [me, tried.email],
    );
    if (connected) return;
    // The code proves only the address it was mailed to. If the person has chosen another since,
    // the update finds no row and nothing gets connected.
    throw new Refusal(409, 'other_account', 'Another backup account was chosen meanwhile.');
  });

  // The name of the cloud selects the path and is also the `provider` in the database, so the two
  // have to agree.
  for (const cloud of ['google', 'microsoft'] as const) {
    answer(verifyAccount[cloud], async ({ accessToken }, { me }) =>
      verifyOwner(backend, me, cloud, accessToken),
    );
  }

  answer(sendEmailBackup, async ({ backupPackage: backup }, { me }) => {
    const { backupId } = backup;
    if (!backupId || backup.ownerUid !== me) {
      throw new Refusal(400, 'no_backup', 'This is not a backup of yours.');
    }
    // Asking for 'connected' keeps a backup, which contains readable messages, from going to an
    // address that nobody has proved to be theirs.
    const destination = await backupAddress(backend, me, 'connected');
    mail.send({
      to: destination,
      subject: 'Your Orvanta backup',
      text: 'To restore it, open Settings in Orvanta, then Backup & Data, and choose "Import My Data". Whoever has the file can read your messages.',
      attachment: {
        name: `Orvanta-Backup-${backupId}.json`,
        text: JSON.stringify(backup),
      },
    });
    return { backupId, destination };
  });
}

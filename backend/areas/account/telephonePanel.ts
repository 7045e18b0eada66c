/*
 * Plays the telephone network on the development page: it lists recent number verifications and
 * moves them on as a call, a text or a delay would. Every action is built by change, directly or
 * through confirm, and ends in one conditional update of one row. The list derives its state from
 * the same timestamps that these updates set, so a button's effect shows when the rows are read
 * again.
 */
import { randomInt } from 'node:crypto';

import type { Backend, DevPanel, DevRow } from '../area';

interface CallRow {
  id: string;
  phone: string;
  target: string;
  challenge: string | null;
  code: string;
  state: 'confirmed' | 'failed' | 'expired' | 'waiting';
}

/** The key is a row's id, or a phone number for its latest row. */
const latestOf = `select id from sign_in_verifications
  where purpose <> 'key_upgrade' and (id::text = $1 or phone_key(phone) = phone_key($1))
  order by created_at desc limit 1`;

const words: Record<CallRow['state'], (row: CallRow) => string> = {
  waiting: ({ target, challenge }) =>
    `Asked to call ${target}${challenge ? `, or to send it “${challenge}”` : ''}`,
  confirmed: ({ code }) => `Has called, and got a text: “${code} is your Orvanta code.”`,
  failed: () => 'The call came from another number',
  expired: () => 'The time for the call is over',
};

/**
 * The order of the cases matters: a confirmed verification whose time has run out reads as
 * expired, and one with both timestamps reads as confirmed.
 */
async function listPhones({ database }: Backend): Promise<DevRow[]> {
  const rows = await database.query<CallRow>(
    `select id, phone, target, challenge, code,
       case when expires_at <= now() then 'expired' when confirmed_at is not null then 'confirmed'
         when failed_at is not null then 'failed' else 'waiting' end as state
     from sign_in_verifications where purpose <> 'key_upgrade' order by created_at desc limit 20`,
  );
  return rows.map((row) => ({
    key: row.id,
    title: row.phone,
    details: words[row.state](row),
    actions: {
      ...(['waiting', 'failed'].includes(row.state) && {
        call: 'Make the call',
        ...(row.challenge && { text: 'Send the text' }),
        ...(row.state === 'waiting' && { fail: 'Call from another number' }),
      }),
      ...(row.state !== 'expired' && { expire: 'Let it expire' }),
    },
  }));
}

/** Changes a verification if the condition holds. */
const change = (sets: string, condition: string) => async (backend: Backend, key: string) => {
  // The newest matching row is picked before the condition is tested. If a phone's latest
  // verification has expired, an older open one isn't tried. The two arguments become part of the
  // SQL text, while the key is passed as a parameter.
  const changed = await backend.database.query<{ code: string }>(
    `update sign_in_verifications set ${sets}
     where id = (${latestOf})
       and expires_at > now() and ${condition} returning code`,
    [key],
  );
  if (!changed.length) throw new Error('Nobody awaits this from that phone.');
};

/** Acts as if the phone had called or written: the person gets the code. */
const confirm = (condition: string) => (backend: Backend, key: string) => {
  // Padding keeps six digits: 4217 becomes “004217”.
  const code = String(randomInt(1_000_000)).padStart(6, '0');
  const sets = `confirmed_at = now(), failed_at = null, code = '${code}'`;
  // A failed verification can still be confirmed, which clears its failure. A confirmed one is
  // left alone, so the code already shown stays valid.
  return change(sets, `confirmed_at is null and ${condition}`)(backend, key);
};

export const telephonePanel: DevPanel = {
  id: 'telephone',
  title: 'Telephone network',
  hint: 'Phones that have to prove their number. You hold them: call, send the text, or be late.',
  rows: listPhones,
  actions: {
    call: confirm('true'),
    text: confirm('challenge is not null'),
    fail: change('failed_at = now()', 'confirmed_at is null'),
    expire: change('awaited_until = now(), expires_at = now()', 'true'),
  },
};

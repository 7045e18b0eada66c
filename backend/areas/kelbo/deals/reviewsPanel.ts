/*
 * Gives a developer the office's part in agreements that are not final yet: deciding reviews and
 * confirming fees. The list offers actions by key, and the panel maps the same keys to the queries
 * that carry them out, so the two have to match. Each query repeats its own conditions, because a
 * row may have changed since it was listed.
 */
import type { Backend, DevPanel, DevRow } from '../../area';

interface Draft {
  id: string;
  subject: string;
  version: number;
  review: string | null;
  reason: string;
  isFeeReady: boolean;
}

async function listDrafts({ database }: Backend): Promise<DevRow[]> {
  // The inner query picks the newest version of each agreement, and finalized ones are dropped
  // outside it. Filtering inside would bring back an older, unfinished version of an agreement
  // whose newest one is final.
  const drafts = await database.query<Draft>(
    `select id, subject, version, review_status as review, review_reason as reason,
       is_fee_ready as "isFeeReady"
     from (
       select distinct on (id) agreement.*, subject, created_at
       from kelbo_agreements agreement join kelbo_enquiries enquiry on enquiry.id = enquiry_id
       order by id, version desc
     ) newest
     where finalized_at is null order by created_at desc limit 100`,
  );
  const because = { asks: 'Why', example: 'The delivery date is missing.' };
  return drafts.map(({ id, subject, version, review, reason, isFeeReady }) => ({
    key: id,
    title: `${subject}, version ${version}`,
    details: review ? `${review}: ${reason}` : 'nobody has asked for a review',
    actions: {
      ...((review === 'pending' || review === 'held') && {
        approve: 'Approve',
        hold: { label: 'Hold…', ...because },
        decline: { label: 'Decline…', ...because },
      }),
      ...(isFeeReady ? { askFee: 'Open the fee again' } : { confirmFee: 'Confirm the fee' }),
    },
  }));
}

/**
 * Limits an update to the newest version, provided that it is not final. Queries that use this
 * must pass the agreement's id as $1.
 */
const open = `id = $1 and finalized_at is null
  and version = (select max(version) from kelbo_agreements where id = $1)`;

/**
 * A review that was already approved or rejected matches no row, so a late press changes nothing.
 */
const decide =
  (status: string) =>
  ({ database }: Backend, id: string, reason: string) =>
    database.query(
      `update kelbo_agreements set review_status = $2, decision_reason = $3
       where ${open} and review_status in ('pending', 'held')`,
      [id, status, reason.trim()],
    );

const setFee =
  (isReady: boolean) =>
  ({ database }: Backend, id: string) =>
    database.query(`update kelbo_agreements set is_fee_ready = $2 where ${open}`, [id, isReady]);

export const reviewsPanel: DevPanel = {
  id: 'kelbo-agreements',
  title: 'Kelbo: agreements before they are final',
  hint: 'Here you are the office that reviews them. Nobody can sign while a review is open.',
  rows: listDrafts,
  actions: {
    approve: decide('approved'),
    hold: decide('held'),
    decline: decide('rejected'),
    askFee: setFee(false),
    confirmFee: setFee(true),
  },
};

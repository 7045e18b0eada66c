/*
 * Deletes rows that have outlived the time set for their table, together with the files that some
 * of them name. Each entry of `kept` becomes a `delete` that runs in batches until one isn't full.
 * `forgetOld` goes through the entries one after the other, then through two parts that rely on
 * database functions, and a failure in one is logged without stopping the rest. The panel shows
 * the same entries and can start the whole run.
 */
import { type Database, quoteName, serviceRole } from '../../hosted/database';
import { describeFailure } from '../../hosted/failures';
import type { Files } from '../../hosted/storage/files';
import type { Backend, DevPanel } from '../area';

/**
 * Only `table` is quoted in the statement. `from`, `days` and `gone` go in as they stand, so
 * entries have to be constants in the code. Within `gone`, the row in question is called `old`.
 */
interface Kept {
  what: string;
  /**
   * The panel also uses this as the key of its row, so a second entry for the same table would
   * share that key.
   */
  table: string;
  /** The column with the time from which it counts. */
  from: string;
  /**
   * Counted from the time in `from`, which may be an expiry: with 30 days, a session that expired
   * 29 days ago stays and one that expired 31 days ago may go.
   */
  days: number;
  /** Which of the old rows go. Without it, all of them. */
  gone?: string;
  /** The rows have the paths of files, which go with them. */
  hasFiles?: true;
}

/**
 * How long the server keeps what would grow for ever. Nobody sees any of it by then. Files of chats
 * never go here: pictures within texts are named in what only phones can read.
 */
const kept: Kept[] = [
  {
    what: 'When and where the app was used, but for the last time',
    ...{ table: 'ov_usage_sessions', from: 'opened_at', days: 90 },
    gone: `exists (
      select from ov_usage_sessions later
      where later.user_id = old.user_id and later.opened_at > old.opened_at
    )`,
  },
  { what: 'Errors', table: 'ov_diagnostic_events', from: 'received_at', days: 90 },
  { what: 'Reports of bad calls', table: 'ov_call_reports', from: 'created_at', days: 90 },
  {
    // A phone renews its last session with its key, however late.
    what: 'Expired sessions, but for the last one of each phone',
    ...{ table: 'ov_sessions', from: 'expires_at', days: 30 },
    gone: `not exists (select from ov_renewal_keys where session_id = old.id) and (
      device_id is null or exists (
        select from ov_sessions later
        where (later.user_id, later.device_id) = (old.user_id, old.device_id)
          and later.created_at > old.created_at
      )
    ) and not exists (
      -- By it, the phone that was left knows where the account has been since.
      select from ov_sessions left_ where left_.user_id = old.user_id
        and left_.device_id <> old.device_id and left_.ended_at = old.created_at
    )`,
  },
  {
    // As long as Message Info shows them: see `has_receipts`.
    what: 'Who of a group has read a message',
    ...{ table: 'ov_message_receipts', from: 'read_at', days: 365 },
  },
  {
    what: 'Who has ended a relationship: all phones have heard of it by then',
    ...{ table: 'ov_relationship_events', from: 'event_at', days: 365 },
  },
  {
    what: 'Who has agreed to a relationship',
    ...{ table: 'ov_contact_acceptances', from: 'accepted_at', days: 365 },
  },
  { what: 'Who was in a call', table: 'people_in_calls', from: 'seen_at', days: 1 },
  { what: 'Who was typing', table: 'typing', from: 'expires_at', days: 1 },
  {
    what: 'Notices of tailoring, but for the last hundred that the app loads',
    ...{ table: 'items', from: 'created_at', days: 90 },
    gone: `exists (
      select from items later
      where later.owner_id = old.owner_id and later.created_at > old.created_at
      offset 99
    )`,
  },
  {
    what: 'What tailoring workspaces have reported',
    ...{ table: 'commander_audit_events', from: 'reported_at', days: 90 },
  },
  { what: 'Done tasks', table: 'brovik_action_events', from: 'actioned_at', days: 90 },
  {
    what: 'Pictures sent for requests and orders that are both deleted',
    ...{ table: 'brovik_relay_attachments', from: 'created_at', days: 90 },
    hasFiles: true,
    gone: `not exists (select from brovik_orders where id = old.order_id)
      and not exists (select from brovik_job_requests where id = old.request_id)
      and not exists (select from brovik_orders where job_request_id = old.request_id)
      and not exists (select from brovik_sublets where parent_order_id = old.order_id)
      -- Somebody may have used the same picture again.
      and not exists (
        select from brovik_job_requests request
        where (sender_uid in (old.sender_uid, old.receiver_uid))
          and position(storage_path in request::text) > 0
      )
      and not exists (
        select from brovik_orders job
        where business_uid in (old.sender_uid, old.receiver_uid)
          and position(storage_path in job::text) > 0
      )
      and storage_path like 'brovik-%'`,
  },
  { what: 'Ids of deleted orders', table: 'brovik_deleted_orders', from: 'deleted_at', days: 365 },
  { what: 'Steps of deals', table: 'kelbo_deal_requests', from: 'created_at', days: 90 },
  { what: 'News of Kelbo', table: 'kelbo_news', from: 'created_at', days: 1 },
  { what: 'Permits to pay', table: 'cofra_permits', from: 'expires_at', days: 1 },
  { what: 'Pushes that could not be sent', table: 'waiting_pushes', from: 'created_at', days: 1 },
  { what: 'Permits to notify', table: 'push_tickets', from: 'expires_at', days: 1 },
  { what: 'Proofs of numbers', table: 'sign_in_verifications', from: 'expires_at', days: 1 },
];

/** One statement deletes so many, so that nobody waits for long. */
const atOnce = 2000;

/**
 * Only entries with `hasFiles` return these columns. For the others each row is a bare 1, whatever
 * the type says, so check `hasFiles` before reading them.
 */
interface FileOfRow {
  bucket: string;
  name: string;
}

/**
 * Batches don't disturb the conditions that spare the latest rows. Of 105 notices, the 101st
 * newest has 100 later ones, so `offset 99` still finds one and it goes. The 100th has only 99 and
 * stays, however often the statement runs.
 */
async function deleteSome(database: Database, { table, from, days, gone, hasFiles }: Kept) {
  // The setting and the delete belong in the same `as` call: `true` limits the setting to the
  // current transaction, so a delete in another one would not be silent.
  return database.as(serviceRole, async ({ query }) => {
    // Phones needn't hear of it.
    await query(`select set_config('realtime.is_silent', 'yes', true)`);
    // The aliases have to match `FileOfRow`, since the rows go to `removeFiles` as they are.
    const files = 'storage_bucket as bucket, storage_path as name';
    // A `delete` in Postgres has no `limit`. So the inner query picks up to 2000 rows by `ctid`,
    // their place in the table, and the outer one deletes just these. The name `old` is known only
    // in the inner query, which is why `gone` is checked there.
    return query<FileOfRow>(
      `delete from ${quoteName(table)} where ctid = any (array(
         select ctid from ${quoteName(table)} old
         where ${from} < now() - interval '${days} days' and ${gone ?? 'true'}
         limit ${atOnce}
       ))
       returning ${hasFiles ? files : '1'}`,
    );
  });
}

/**
 * Goes file by file, because the rows of one batch may name different buckets.
 */
async function removeFiles(files: Files, removed: FileOfRow[]): Promise<void> {
  for (const { bucket, name } of removed) await files.remove(serviceRole, bucket, [name]);
}

/**
 * A full batch means that there may be more. 4500 old rows take three rounds of 2000, 2000 and
 * 500; exactly 2000 take a second round that deletes none. The loop starts with `atOnce` so that
 * it runs at least once, and a null count ends it too.
 */
async function deleteOld({ database, files }: Backend, part: Kept): Promise<void> {
  for (let deleted: number | null = atOnce; deleted === atOnce; ) {
    const { rows, rowCount } = await deleteSome(database, part);
    // The paths are known only from the rows just deleted, so their files are removed before the
    // next batch replaces `rows`.
    if (part.hasFiles) await removeFiles(files, rows);
    deleted = rowCount;
  }
}

/** Deletes what is older than that. */
export async function forgetOld(backend: Backend): Promise<void> {
  const { database, files } = backend;
  // The parts are functions and not promises, so that none starts before its turn in the loop
  // below.
  const parts: [what: string, forget: () => Promise<unknown>][] = [
    ...kept.map((part): [string, () => Promise<void>] => [
      part.what,
      () => deleteOld(backend, part),
    ]),
    [
      'Files of forms that nobody finishes',
      async () =>
        removeFiles(files, await database.query('select bucket, name from forgotten_files()')),
    ],
    // Their sealed content goes, also if nobody asks for them any more.
    ['History for new phones', () => database.query('select expire_history_transfers()')],
  ];
  // Each part is awaited before the next begins, so their deletes don't compete for the database.
  // A part that rejects is only logged, so the hourly timer needn't handle its error.
  for (const [what, forget] of parts) {
    // One that takes too long must not keep the others from going.
    await forget().catch((error: unknown) =>
      console.error(`[Retention] What is old stays: ${what}. ${describeFailure(error)}`),
    );
  }
}

/**
 * The action is the same on every row: it runs all parts, not just the table of that row, since
 * `forgetOld` doesn't look at which one was chosen.
 */
export const retentionPanel: DevPanel = {
  id: 'retention',
  title: 'What is kept how long',
  hint: 'The server deletes older rows every hour.',
  // These are the rules from `kept`, not counts from the database. The two parts that `forgetOld`
  // adds to them aren't listed.
  rows: async () =>
    kept.map(({ what, table, days }) => ({
      key: table,
      title: what,
      details: `${days} ${days === 1 ? 'day' : 'days'}`,
      actions: { run: 'Delete all old rows now' },
    })),
  actions: { run: forgetOld },
};

/*
 * Shows the latest 100 calls in the developers' panel and offers what fits the state of each. A
 * ringing call can be made to expire, and a connected one can be given a caption, as if somebody
 * had spoken. Both actions receive the call's id, which is the key of its row.
 */
import type { DevPanel } from '../area';

interface CallRow {
  callId: string;
  caller: string;
  receiver: string;
  type: string;
  status: string;
  reason: string | null;
  rings: boolean;
  isGoingOn: boolean;
}

export const callsPanel: DevPanel = {
  id: 'calls',
  title: 'Calls',
  hint: 'The newest first. A call rings for 45 seconds, or until you let its time run out.',
  rows: async ({ database }) => {
    // Whether a call rings is decided with the database's clock, the same one that `expire` uses
    // below.
    const calls = await database.query<CallRow>(
      `select call_id as "callId", from_name as caller, display_name as receiver, call_type as type,
         ov_calls.status, termination_reason as reason,
         ov_calls.status in ('dialing', 'ringing') and expires_at > now() as rings,
         ov_calls.status = 'connected' as "isGoingOn"
       from ov_calls join ov_users on ov_users.id = receiver_user_id
       order by ov_calls.created_at desc limit 100`,
    );
    // `now` gathers the two flags that are left over. They rest on different statuses, so a row
    // offers at most one action; spreading a false value adds nothing.
    return calls.map(({ callId, caller, receiver, type, status, reason, ...now }) => ({
      key: callId,
      title: `${caller} called ${receiver}`,
      details: [type, status, reason].filter(Boolean).join(' · '),
      actions: {
        ...(now.rings && { expire: 'Let its time run out' }),
        ...(now.isGoingOn && {
          transcribe: { label: 'Caption', asks: 'What is said?', example: 'Good morning!' },
        }),
      },
    }));
  },
  actions: {
    // Rows ring only while `expires_at > now()`, so setting it to the present ends that at once.
    // The status stays as it was.
    expire: ({ database }, callId) =>
      database.query('update ov_calls set expires_at = now() where call_id = $1', [callId]),
    /** Stands in for a server that understands speech. */
    async transcribe({ database, transcribe }, callId, words) {
      const [call] = await database.query<{ room: string }>(
        'select room_name as room from ov_calls where call_id = $1',
        [callId],
      );
      // The caption goes to the room, not to the call, hence the lookup. An unknown call is passed
      // over in silence.
      if (call) transcribe(call.room, words);
    },
  },
};

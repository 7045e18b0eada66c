/*
 * Keeps a record of each stretch of app use, from opening through heartbeats and visited areas to
 * closing, and lists the latest fifty in a panel. Opening returns an id that the phone must send
 * with each later step. Those steps share one guarded update, which refuses a session that is
 * closed or belongs to someone else.
 */
import { closeUsage, continueUsage, openUsage, recordArea } from '../../../contract/telemetry';
import type { Answer } from '../answer';
import { type Backend, type DevPanel, Refusal } from '../area';

/** Records when people use the app, and which areas. */
export function answerUsage(answer: Answer, { database }: Backend): void {
  answer(openUsage, async (network, { session }) => {
    // The insert copies from the sign-in session, so no row comes back if that session no longer
    // exists.
    const [usageSession] = await database.query<{ id: string }>(
      `insert into ov_usage_sessions (user_id, network, device_id)
       select user_id, $2, device_id from ov_sessions where id = $1 returning id`,
      [session.id, network],
    );
    if (!usageSession) throw new Error('The usage session could not be stored.');
    return { usageSession };
  });

  /** Changes the caller's own session while it is open. */
  async function change(changes: string, values: unknown[]): Promise<void> {
    // The first text is put into the SQL as it stands, so callers must pass fixed text and never
    // input. The values follow a set order: usage session, person, then whatever the changes call
    // $3.
    const [session] = await database.query(
      `update ov_usage_sessions set ${changes}
       where id = as_uuid($1) and user_id = $2 and closed_at is null returning id`,
      values,
    );
    if (!session) throw new Refusal(404, 'no_usage_session', 'There is no such open session.');
  }

  answer(continueUsage, async ({ usageSessionId, ...network }, { me }) =>
    change('seen_at = now(), network = $3', [usageSessionId, me, network]),
  );

  answer(recordArea, async ({ usageSessionId, area }, { me }) => {
    // Must come before the insert: it throws for a foreign or closed session, and so no area is
    // recorded there.
    await change('seen_at = now()', [usageSessionId, me]);
    await database.query('insert into ov_usage_areas (usage_session_id, area) values ($1, $2)', [
      usageSessionId,
      area,
    ]);
  });

  // A second closing finds no open session and gets the 404, so the first reason and time stay.
  answer(closeUsage, async ({ usageSessionId, reason }, { me }) =>
    change('closed_at = now(), close_reason = $3', [usageSessionId, me, reason]),
  );
}

interface UsageRow {
  id: string;
  name: string;
  openedAt: string;
  areas: string | null;
  state: string;
}

export const usagePanel: DevPanel = {
  id: 'usage',
  title: 'Use of the app',
  hint: 'When people had the app in front, and where in it they were.',
  rows: async ({ database }) => {
    // A stored close reason wins; without one, end_of_usage decides between open and lost. The
    // areas are joined in the order they were entered and are null if there were none.
    const sessions = await database.query<UsageRow>(
      `select session.id, display_name as name, to_char(opened_at, 'HH24:MI:SS') as "openedAt",
         coalesce(close_reason, case when end_of_usage(session) is null then 'open' else 'lost' end) as state,
         (select string_agg(area, ' → ' order by entered_at) from ov_usage_areas
          where usage_session_id = session.id) as areas
       from ov_usage_sessions session join ov_users person on person.id = user_id
       order by opened_at desc limit 50`,
    );
    return sessions.map(({ id, name, openedAt, areas, state }) => ({
      key: id,
      title: name || 'Without a name',
      details: `since ${openedAt} · ${areas ?? 'nowhere yet'} · ${state}`,
    }));
  },
};

import type { Hono } from 'hono';

import { requireSession } from '../account/session';
import { type Backend, type DevPanel, Refusal } from '../area';
import { readRequest } from '../request';

const networkFields = ['connectionType', 'carrier', 'networkType', 'isp', 'locationSource'];

const networkOf = (fields: Record<string, unknown>) =>
  Object.fromEntries(networkFields.map((name) => [name, fields[name] ?? null]));

/** Records when people use the app, and which areas. */
export function addUsageRoutes(router: Hono, { database }: Backend): void {
  const signedIn = requireSession(database);

  router.post('/usage/open', signedIn, async (context) => {
    const { fields } = await readRequest(context);
    const [usageSession] = await database.query<{ id: string }>(
      `insert into ov_usage_sessions (user_id, network, device_id)
       select user_id, $2, device_id from ov_sessions where id = $1 returning id`,
      [context.get('session').id, networkOf(fields)],
    );
    return context.json({ ok: true, usageSession });
  });

  /** Changes the caller's own session while it is open. */
  async function change(changes: string, values: unknown[]): Promise<void> {
    const [session] = await database.query(
      `update ov_usage_sessions set ${changes}
       where id = as_uuid($1) and user_id = $2 and closed_at is null returning id`,
      values,
    );
    if (!session) throw new Refusal(404, 'no_usage_session', 'There is no such open session.');
  }

  router.post('/usage/heartbeat', signedIn, async (context) => {
    const { me, fields, text } = await readRequest(context);
    await change('seen_at = now(), network = $3', [text('usageSessionId'), me, networkOf(fields)]);
    return context.json({ ok: true });
  });

  router.post('/usage/area', signedIn, async (context) => {
    const { me, text } = await readRequest(context);
    const id = text('usageSessionId');
    await change('seen_at = now()', [id, me]);
    await database.query('insert into ov_usage_areas (usage_session_id, area) values ($1, $2)', [
      id,
      text('area'),
    ]);
    return context.json({ ok: true });
  });

  router.post('/usage/close', signedIn, async (context) => {
    const { me, text } = await readRequest(context);
    const values = [text('usageSessionId'), me, text('reason')];
    await change('closed_at = now(), close_reason = $3', values);
    return context.json({ ok: true });
  });
}

interface UsageRow {
  id: string;
  name: string;
  openedAt: string;
  areas: string | null;
  closeReason: string | null;
}

export const usagePanel: DevPanel = {
  id: 'usage',
  title: 'Use of the app',
  hint: 'When people had the app in front, and where in it they were.',
  rows: async ({ database }) => {
    const sessions = await database.query<UsageRow>(
      `select session.id, display_name as name, to_char(opened_at, 'HH24:MI:SS') as "openedAt",
         close_reason as "closeReason",
         (select string_agg(area, ' → ' order by entered_at) from ov_usage_areas
          where usage_session_id = session.id) as areas
       from ov_usage_sessions session join ov_users person on person.id = user_id
       order by opened_at desc limit 50`,
    );
    return sessions.map(({ id, name, openedAt, areas, closeReason }) => ({
      key: id,
      title: name || 'Without a name',
      details: `since ${openedAt} · ${areas ?? 'nowhere yet'} · ${closeReason ?? 'open'}`,
    }));
  },
};

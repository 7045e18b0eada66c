import type { Hono } from 'hono';

import { requireSession } from '../account/session';
import { type Backend, type DevPanel, Refusal } from '../area';
import { readRequest } from '../request';

/** All fields that are kept. Others could contain what people wrote. */
const eventFields = [
  'eventType',
  'severity',
  'errorName',
  'message',
  'stack',
  'errorCode',
  'area',
  'screen',
  'usageSessionId',
  'precedingDurationSeconds',
  'occurredAt',
  'platform',
  'osVersion',
  'appVersion',
  'appBuild',
  'deviceManufacturer',
  'deviceModel',
];

export function addDiagnosticsRoutes(router: Hono, { database }: Backend): void {
  router.post('/diagnostics/event', requireSession(database), async (context) => {
    const { fields } = await readRequest(context);
    const names = Object.keys(fields);
    if (eventFields.some((name) => !names.includes(name)) || names.length > eventFields.length) {
      throw new Refusal(422, 'bad_event', 'This is not a diagnostic event.');
    }
    await database.query(
      `insert into ov_diagnostic_events (user_id, event, device_id)
       select user_id, $2, device_id from ov_sessions where id = $1`,
      [context.get('session').id, fields],
    );
    return context.json({ ok: true });
  });
}

interface EventRow {
  id: string;
  name: string;
  event: Record<string, string>;
}

export const diagnosticsPanel: DevPanel = {
  id: 'diagnostics',
  title: 'Errors on phones',
  hint: 'What phones reported, the newest first.',
  rows: async ({ database }) => {
    const events = await database.query<EventRow>(
      `select report.id::text, display_name as name, event
       from ov_diagnostic_events report join ov_users person on person.id = user_id
       order by report.id desc limit 50`,
    );
    return events.map(({ id, name, event }) => ({
      key: id,
      title: `${event.errorName}: ${event.message}`,
      details: `${name} · ${JSON.stringify(event)}`,
    }));
  },
};

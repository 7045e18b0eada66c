/*
 * Stores the errors that phones report and shows the latest fifty in a panel. The answer writes to
 * ov_diagnostic_events, and the panel reads from it with the person's name.
 */
import { reportDiagnostic } from '../../../contract/telemetry';
import type { Answer } from '../answer';
import type { Backend, DevPanel } from '../area';

export function answerDiagnostics(answer: Answer, { database }: Backend): void {
  answer(reportDiagnostic, async (event, { session }) => {
    // User and device are copied from the session's row rather than taken from the report. If that
    // row is gone, the select is empty and nothing is stored, without an error.
    await database.query(
      `insert into ov_diagnostic_events (user_id, event, device_id)
       select user_id, $2, device_id from ov_sessions where id = $1`,
      [session.id, event],
    );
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

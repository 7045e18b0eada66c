import { type Fields, firstText, timeOf } from '@/base/fields';
import { listBrovikActionCenterEvents, markBrovikActionCenterEvent } from '../records/proof/cases';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { ActionSource, Workspace } from '../workspace/workspace.types';

/** What has happened in cases and returns of the person, as a business or as a client, and waits for them. */
export const caseEvents = slice('caseEvents', () => ({ events: [] as Fields[] }));

export const caseEventsLoader = loader({
  what: 'case events',
  inputs: (workspace) => frame.of(workspace).workspaceMode !== null && [],
  load: () => listBrovikActionCenterEvents(150),
  take: (workspace, events) => caseEvents.change(workspace, { events }),
  every: 20_000,
});

const caseOf = (event: Fields) => firstText(event, 'customer_care_ticket_id');

/** What concerns the person as a client, like the notices of their tailors. */
export const caseNewsOf = (events: readonly Fields[]): Fields[] =>
  events
    .filter((event) => event.is_for_client)
    .map((event) => ({
      ...event,
      type: event.event_type,
      sourceId: event.customer_care_ticket_id,
      read: Boolean(event.read_at),
    }));

/** The newest of each case. */
const businessEvents = (workspace: Workspace) =>
  caseEvents
    .of(workspace)
    .events.filter(
      (event, index, all) =>
        !event.is_for_client && all.findIndex((other) => caseOf(other) === caseOf(event)) === index,
    );

export const caseActions: ActionSource = (workspace) =>
  businessEvents(workspace).map((event) => ({
    id: firstText(event, 'id'),
    type: firstText(event, 'event_type'),
    title: firstText(event, 'title'),
    message: firstText(event, 'message'),
    priority: firstText(event, 'priority') || 'high',
    createdAt: timeOf(event.created_at) || 0,
    actionTab: 'notifications',
    actionLabel: 'Open Case',
    sourceModule: 'Tovrin',
    sourceId: firstText(event, 'transaction_id') || null,
    read: Boolean(event.read_at),
    opens: ['brovik_dispute_case', caseOf(event)],
  }));

const mark = (id: string, isActioned: boolean) =>
  markBrovikActionCenterEvent(id, isActioned).catch((error) =>
    console.warn('[BrovikManagerNative] case event not marked', error),
  );

/** Tells the person's other phones what this one has done about an event, and so about its case. */
export function markCaseEvent(workspace: Workspace, id: string, isDone: boolean): void {
  const event = caseEvents.of(workspace).events.find((each) => each.id === id);
  if (event && isDone) settleCaseEvents(workspace, caseOf(event));
  else if (event) void mark(id, false);
}

/** Whoever opens the case has seen them. */
export function settleCaseEvents(workspace: Workspace, caseId: string): void {
  const { events } = caseEvents.of(workspace);
  const isOfCase = (event: Fields) => caseOf(event) === caseId;
  caseEvents.change(workspace, { events: events.filter((event) => !isOfCase(event)) });
  for (const event of events.filter(isOfCase)) void mark(firstText(event, 'id'), true);
}

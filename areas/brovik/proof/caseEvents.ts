import {
  type BrovikCaseEvent,
  listBrovikActionCenterEvents,
  markBrovikActionCenterEvent,
} from '../records/proof/cases';
import { frame } from '../workspace/frame';
import { loader } from '../workspace/jobs';
import { slice } from '../workspace/slices';
import type { ActionSource, Workspace } from '../workspace/workspace.types';

/** What has happened in cases and returns of the person, as a business or as a client, and waits for them. */
export const caseEvents = slice('caseEvents', () => ({ events: [] as BrovikCaseEvent[] }));

export const caseEventsLoader = loader({
  what: 'case events',
  inputs: (workspace) => frame.of(workspace).workspaceMode !== null && [],
  load: () => listBrovikActionCenterEvents(150),
  take: (workspace, events) => caseEvents.change(workspace, { events }),
  every: 20_000,
});

/** The newest of each case. */
const businessEvents = (workspace: Workspace) =>
  caseEvents
    .of(workspace)
    .events.filter(
      ({ isForClient, sourceId }, index, all) =>
        !isForClient && all.findIndex((other) => other.sourceId === sourceId) === index,
    );

export const caseActions: ActionSource = (workspace) =>
  businessEvents(workspace).map(({ sourceId, transactionId, isForClient: _, ...event }) => ({
    ...event,
    actionTab: 'notifications',
    actionLabel: 'Open Case',
    sourceModule: 'Tovrin',
    sourceId: transactionId || null,
    opens: ['business_dispute_case', sourceId],
  }));

const mark = (id: string, isActioned: boolean) =>
  markBrovikActionCenterEvent(id, isActioned).catch((error) =>
    console.warn('[BrovikManagerNative] case event not marked', error),
  );

/** Tells the person's other phones what this one has done about an event, and so about its case. */
export function markCaseEvent(workspace: Workspace, id: string, isDone: boolean): void {
  const event = caseEvents.of(workspace).events.find((each) => each.id === id);
  if (event && isDone) settleCaseEvents(workspace, event.sourceId);
  else if (event) void mark(id, false);
}

/** Whoever opens the case has seen them. */
export function settleCaseEvents(workspace: Workspace, caseId: string): void {
  const { events } = caseEvents.of(workspace);
  const isOfCase = ({ sourceId }: BrovikCaseEvent) => sourceId === caseId;
  caseEvents.change(workspace, { events: events.filter((event) => !isOfCase(event)) });
  for (const { id } of events.filter(isOfCase)) void mark(id, true);
}

/*
 * Holds a client's own measurements and brings them to the server without losing what another
 * phone has stored. Each change goes through `changeOwnMeasurements`, which marks the slice as
 * pending and remembers the state before the first unsent change. `ownMeasurementsSync` then reads
 * the stored row, merges the three states and writes the result. The loader takes over the
 * server's row only while nothing is pending.
 */
import { keyedQueue } from '@/base/async';
import { withSecondTry } from '@/server/secondTry';
import { mergedList } from '../../records/mapping/changes';
import type { BrovikMeasurementEntry } from '../../records/people/clients';
import {
  type BrovikIndividualMeasurements,
  getBrovikIndividualMeasurements,
  type MeasurementField,
  type MeasurementUnit,
  type MeasurementValue,
  upsertBrovikIndividualMeasurements,
} from '../../records/people/measurements';
import { isClient } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import type { Workspace, WorkspaceJob } from '../../workspace/workspace.types';
import { inUnit, maxTries, mergedMeasurements } from './merged';
import { shownFields } from './setup';

/**
 * These three travel together: the values mean nothing without the unit, which applies to all of
 * them.
 */
interface OwnBody {
  individualMeasurementSetupFields: MeasurementField[];
  individualMeasurements: MeasurementValue[];
  individualMeasurementUnit: MeasurementUnit;
}

interface OwnMeasurements extends OwnBody {
  /** Changed here, and not yet on the server. */
  individualMeasurementSyncPending: boolean;
  /** The measurements as they were before the first of these changes. */
  changedFrom: OwnBody | null;
  /** Before, a change would replace the fields and the unit that another phone has stored. */
  hasLoaded: boolean;
}

/** The person's own body. Requests to tailors bring these values along. */
export const ownMeasurements = slice<OwnMeasurements>(
  'ownMeasurements',
  () => ({
    individualMeasurementSetupFields: [],
    individualMeasurements: [],
    individualMeasurementUnit: 'cm',
    individualMeasurementSyncPending: false,
    changedFrom: null,
    hasLoaded: false,
  }),
  [
    'individualMeasurementSetupFields',
    'individualMeasurements',
    'individualMeasurementUnit',
    'individualMeasurementSyncPending',
    'changedFrom',
    'hasLoaded',
  ],
);

/**
 * Leaves out the flags for syncing, so that `changedFrom` never nests an earlier state.
 */
const bodyOf = ({
  individualMeasurementSetupFields,
  individualMeasurements,
  individualMeasurementUnit,
}: OwnBody): OwnBody => ({
  individualMeasurementSetupFields,
  individualMeasurements,
  individualMeasurementUnit,
});

/** Whether the person's own values have changed since they were sent. */
export const areOutdated = (
  sent: readonly Partial<BrovikMeasurementEntry>[],
  { individualMeasurements: values, individualMeasurementUnit: unit }: OwnBody,
): boolean =>
  values.some(({ label, value }) => {
    const entry = sent.find((each) => each.label === label);
    // Compares in the unit of the sent entry: 10 inches match a sent 25.4 cm. Empty values and
    // labels that weren't sent don't count as changes.
    return entry && value.trim() !== '' && inUnit(value, unit, entry.unit ?? unit) !== entry.value;
  });

/**
 * Further changes keep the first `changedFrom`. If a value goes from 90 to 91 and then 92 before
 * it is sent, the merge still compares with 90.
 */
export const changeOwnMeasurements = (
  workspace: Workspace,
  change: (now: OwnMeasurements) => Partial<OwnMeasurements>,
): void =>
  ownMeasurements.change(workspace, (now) => ({
    ...change(now),
    individualMeasurementSyncPending: true,
    changedFrom: now.individualMeasurementSyncPending ? now.changedFrom : bodyOf(now),
  }));

export const enterOwnValue = (
  workspace: Workspace,
  { id, label, category, zone }: MeasurementField,
  value: string,
): void =>
  changeOwnMeasurements(workspace, ({ individualMeasurements: values }) => {
    // Replaces the whole entry, so its label, category and zone follow the field as it is now.
    const entry = { id, label, category, zone, value };
    const isKnown = values.some((each) => each.id === id);
    return {
      individualMeasurements: isKnown
        ? values.map((each) => (each.id === id ? entry : each))
        : [...values, entry],
    };
  });

const bodyIn = (row: BrovikIndividualMeasurements): OwnBody => ({
  individualMeasurementSetupFields: row.template_fields,
  individualMeasurements: row.measurements,
  individualMeasurementUnit: row.unit,
});

export const ownMeasurementsLoader = loader({
  what: 'own measurements',
  inputs: (workspace) => isClient(workspace) && [],
  load: ({ me }) => getBrovikIndividualMeasurements(me),
  changes: ownMeasurements.of,
  take(workspace, stored) {
    // Unsent changes take precedence over the loaded row; they meet it later in `merged`.
    // `hasLoaded` is set in any case, even if the server has no row yet.
    const { individualMeasurementSyncPending: isChanged } = ownMeasurements.of(workspace);
    ownMeasurements.change(workspace, {
      hasLoaded: true,
      ...(stored && !isChanged && bodyIn(stored)),
    });
  },
});

const measured = ({
  individualMeasurementUnit: unit,
  individualMeasurements: entries,
}: OwnBody) => ({
  unit,
  entries,
});

/** With what the person has entered on another phone meanwhile. */
function merged(now: OwnMeasurements, stored: OwnBody): OwnBody {
  // Without a remembered state nothing counts as changed here.
  const before = now.changedFrom ?? bodyOf(now);
  // An empty list stands for the default fields, so all three sides are filled in before they are
  // compared. Otherwise the first own field would seem to be added to nothing.
  const fieldsOf = ({ individualMeasurementSetupFields: fields }: OwnBody) => shownFields(fields);
  const { unit, entries } = mergedMeasurements(
    measured(before),
    measured(now),
    measured(stored),
    'id',
  );
  return {
    individualMeasurementSetupFields: mergedList(
      fieldsOf(before),
      fieldsOf(now),
      fieldsOf(stored),
      'id',
    ),
    individualMeasurements: [...entries],
    individualMeasurementUnit: unit,
  };
}

/** Another phone may store its own between the two requests. Then they are put together again. */
async function sendMeasurements(me: string, now: OwnMeasurements): Promise<OwnBody> {
  for (let tries = 0; tries < maxTries; tries += 1) {
    // Read anew on each try, because the merge has to start from what the other phone has just
    // stored.
    const stored = await getBrovikIndividualMeasurements(me);
    const body = stored ? merged(now, bodyIn(stored)) : bodyOf(now);
    // Passes on the time of the row that was read, or null if there was none. A falsy result means
    // that this wasn't saved, and the loop merges again.
    const saved = await upsertBrovikIndividualMeasurements(
      me,
      body.individualMeasurementSetupFields,
      body.individualMeasurements,
      body.individualMeasurementUnit,
      stored?.updated_at ?? null,
    );
    if (saved) return body;
  }
  // The change stays pending after this, as only a successful sending clears the flag.
  throw new Error('Other phones store measurements at this moment.');
}

/** Until the person has stopped typing. */
const typingPause = 800;

/**
 * Keyed by the person, so that the sendings of one person take turns.
 */
const enqueue = keyedQueue();

/** Sends the measurements once they have changed, and again whenever there is a network. */
export const ownMeasurementsSync: WorkspaceJob = {
  inputs(workspace) {
    // The whole state is the input, so each further change counts as a new one.
    const now = ownMeasurements.of(workspace);
    return isClient(workspace) && now.individualMeasurementSyncPending && [now];
  },
  start(workspace, isCurrent) {
    const now = ownMeasurements.of(workspace);
    const send = async () => {
      // The state may have moved on while this waited for its turn.
      if (!isCurrent()) return;
      try {
        const body = await withSecondTry(() => sendMeasurements(workspace.me, now));
        // Checked again after the request: a change made meanwhile must be neither overwritten by
        // `body` nor marked as sent.
        if (isCurrent()) {
          ownMeasurements.change(workspace, { ...body, individualMeasurementSyncPending: false });
        }
      } catch (error) {
        // Only logged, as the pending flag remains and the next refresh tries again.
        console.warn('[Brovik] own measurements not sent yet', error);
      }
    };
    const sendInTurn = () => enqueue(workspace.me, send);
    const timer = setTimeout(sendInTurn, typingPause);
    const stopRefreshing = workspace.onRefresh(sendInTurn);
    // Stops the timer and the refreshes; a sending that already waits in the queue is stopped by
    // `isCurrent`.
    return () => {
      clearTimeout(timer);
      stopRefreshing();
    };
  },
};

import { keyedQueue } from '@/base/async';
import {
  getBrovikIndividualMeasurements,
  type MeasurementField,
  type MeasurementUnit,
  type MeasurementValue,
  upsertBrovikIndividualMeasurements,
} from '../../records/people/measurements';
import { frame } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import type { Workspace, WorkspaceJob } from '../../workspace/workspace.types';
import { mergedMeasurements } from './merged';

interface OwnMeasurements {
  individualMeasurementSetupFields: MeasurementField[];
  individualMeasurements: MeasurementValue[];
  individualMeasurementUnit: MeasurementUnit;
  /** Changed here, and not yet on the server. */
  individualMeasurementSyncPending: boolean;
  /** The values that the first of these changes was made to. */
  measuredAfter: MeasurementValue[];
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
    measuredAfter: [],
    hasLoaded: false,
  }),
  [
    'individualMeasurementSetupFields',
    'individualMeasurements',
    'individualMeasurementUnit',
    'individualMeasurementSyncPending',
    'measuredAfter',
    'hasLoaded',
  ],
);

export const changeOwnMeasurements = (
  workspace: Workspace,
  change: (now: OwnMeasurements) => Partial<OwnMeasurements>,
): void =>
  ownMeasurements.change(workspace, (now) => ({
    ...change(now),
    individualMeasurementSyncPending: true,
    measuredAfter: now.individualMeasurementSyncPending
      ? now.measuredAfter
      : now.individualMeasurements,
  }));

export const enterOwnValue = (
  workspace: Workspace,
  { id, label, category, zone }: MeasurementField,
  value: string,
): void =>
  changeOwnMeasurements(workspace, ({ individualMeasurements: values }) => {
    const entry = { id, label, category, zone, value };
    const isKnown = values.some((each) => each.id === id);
    return {
      individualMeasurements: isKnown
        ? values.map((each) => (each.id === id ? entry : each))
        : [...values, entry],
    };
  });

const isIndividual = (workspace: Workspace) => frame.of(workspace).workspaceMode === 'individual';

export const ownMeasurementsLoader = loader({
  what: 'own measurements',
  inputs: (workspace) => isIndividual(workspace) && [],
  load: ({ me }) => getBrovikIndividualMeasurements(me),
  changes: ownMeasurements.of,
  take(workspace, stored) {
    const { individualMeasurementSyncPending: isChanged } = ownMeasurements.of(workspace);
    ownMeasurements.change(workspace, {
      hasLoaded: true,
      ...(stored &&
        !isChanged && {
          individualMeasurementSetupFields: stored.template_fields,
          individualMeasurements: stored.measurements,
          individualMeasurementUnit: stored.unit,
        }),
    });
  },
});

/** Returns the values with those that the person has entered on another phone meanwhile. */
async function sendMeasurements(me: string, now: OwnMeasurements): Promise<MeasurementValue[]> {
  const { individualMeasurementUnit: unit, individualMeasurements: typed, measuredAfter } = now;
  const stored = await getBrovikIndividualMeasurements(me);
  const isComparable = stored?.unit === unit;
  const values = isComparable
    ? mergedMeasurements(measuredAfter, typed, stored.measurements)
    : typed;
  await upsertBrovikIndividualMeasurements(me, now.individualMeasurementSetupFields, values, unit);
  return values;
}

/** Until the person has stopped typing. */
const typingPause = 800;

const enqueue = keyedQueue();

/** Sends the measurements once they have changed, and again whenever there is a network. */
export const ownMeasurementsSync: WorkspaceJob = {
  inputs(workspace) {
    const now = ownMeasurements.of(workspace);
    return isIndividual(workspace) && now.individualMeasurementSyncPending && [now];
  },
  start(workspace, isCurrent) {
    const now = ownMeasurements.of(workspace);
    const send = async () => {
      if (!isCurrent()) return;
      try {
        const individualMeasurements = await sendMeasurements(workspace.me, now);
        if (isCurrent()) {
          ownMeasurements.change(workspace, {
            individualMeasurements,
            individualMeasurementSyncPending: false,
          });
        }
      } catch (error) {
        console.warn('[Brovik] own measurements not sent yet', error);
      }
    };
    const sendInTurn = () => enqueue(workspace.me, send);
    const timer = setTimeout(sendInTurn, typingPause);
    const stopRefreshing = workspace.onRefresh(sendInTurn);
    return () => {
      clearTimeout(timer);
      stopRefreshing();
    };
  },
};

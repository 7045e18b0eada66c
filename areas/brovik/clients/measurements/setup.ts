import { PlainFailure } from '@/base/failure';
import { type Fields, isSame } from '@/base/fields';
import { outdatedMeasurements } from '@/contract/tailoringRecords';
import {
  fieldsInSetup,
  getBrovikMeasurementSetup,
  type MeasurementField,
  upsertBrovikMeasurementSetup,
} from '../../records/people/measurements';
import { isBusiness } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import { answersTo, saveRecord, waitingChange } from '../../workspace/unsent';
import type { UnsentKind, Workspace } from '../../workspace/workspace.types';
import { DEFAULT_MEASUREMENT_FIELDS } from './fields';

interface MeasurementSetup {
  measurementTemplate: MeasurementField[];
  /** Before, a change could replace what another phone has stored. */
  hasLoaded: boolean;
}

/** What the business measures of its clients. */
export const measurementSetup = slice<MeasurementSetup>(
  'measurementSetup',
  () => ({ measurementTemplate: [], hasLoaded: false }),
  ['measurementTemplate', 'hasLoaded'],
);

interface Setup {
  id: string;
  fields: MeasurementField[];
}

interface SetupChange extends Setup {
  /** What it may replace: the list that it was made from, and those that this phone has sent since. */
  known?: MeasurementField[][];
}

async function save({ me }: Workspace, record: Fields): Promise<void> {
  const { fields, known } = record as unknown as SetupChange;
  const stored = await getBrovikMeasurementSetup(me);
  const isKnown = known?.concat([fields]).some((each) => isSame(each, fieldsInSetup(stored)));
  if (isKnown === false) throw new PlainFailure(outdatedMeasurements);
  await upsertBrovikMeasurementSetup(me, fields, stored?.updated_at ?? null);
}

/** There is one for each business, by its owner. */
export const setupKind: UnsentKind<Setup> = {
  name: 'measurementSetup',
  refusal: 'Measurement Setup Not Saved',
  list: {
    of: (workspace) => [
      { id: workspace.me, fields: measurementSetup.of(workspace).measurementTemplate },
    ],
    set: (workspace, [{ fields } = { fields: [] }]) =>
      measurementSetup.change(workspace, { measurementTemplate: fields }),
  },
  nameOf: () => 'Your list of fields',
  save,
  // Whoever sends it again has read that there is another one.
  mended: ({ me }, { fields }) => ({ id: me, fields: fields as MeasurementField[] }),
};

const waitingIn = (workspace: Workspace) =>
  waitingChange(workspace, setupKind, workspace.me) as SetupChange | undefined;

export const measurementSetupLoader = loader({
  what: 'measurement setup',
  inputs: (workspace) => isBusiness(workspace) && [],
  load: ({ me }) => getBrovikMeasurementSetup(me),
  changes: answersTo(setupKind),
  take(workspace, stored) {
    if (waitingIn(workspace)) return;
    measurementSetup.change(workspace, {
      measurementTemplate: fieldsInSetup(stored),
      hasLoaded: true,
    });
  },
});

export const shownFields = (fields: readonly MeasurementField[]): readonly MeasurementField[] =>
  fields.length ? fields : DEFAULT_MEASUREMENT_FIELDS;

/** Rejects, with words, if the list stays as it was. */
export async function saveTemplate(
  workspace: Workspace,
  fields: MeasurementField[],
): Promise<void> {
  const { hasLoaded, measurementTemplate: earlier } = measurementSetup.of(workspace);
  if (!hasLoaded) throw new Error('Load your measurement setup before saving.');
  const waiting = waitingIn(workspace);
  const known = waiting ? waiting.known?.concat([waiting.fields]) : [earlier];
  try {
    await saveRecord(workspace, setupKind, { id: workspace.me, fields }, { along: { known } });
  } catch (error) {
    // Perhaps another phone has changed it meanwhile.
    void workspace.refresh();
    throw error;
  }
}

import { PlainFailure } from '@/base/failure';
import { type Fields, isSame } from '@/base/fields';
import { outdatedMeasurements } from '@/contract/tailoringRecords';
import {
  fieldsInSetup,
  getBrovikMeasurementSetup,
  type MeasurementField,
  upsertBrovikMeasurementSetup,
} from '../../records/people/measurements';
import { frame } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import { answersTo, saveRecord, unsent } from '../../workspace/unsent';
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

type Template = MeasurementField[];

interface SetupChange {
  fields: Template;
  /** What it may replace: the list that it was made from, and those that this phone has sent since. */
  known?: Template[];
}

async function save({ me }: Workspace, record: Fields): Promise<void> {
  const { fields, known } = record as unknown as SetupChange;
  const stored = await getBrovikMeasurementSetup(me);
  const isKnown = known?.concat([fields]).some((each) => isSame(each, fieldsInSetup(stored)));
  if (isKnown === false) throw new PlainFailure(outdatedMeasurements);
  await upsertBrovikMeasurementSetup(me, fields, stored?.updated_at ?? null);
}

export const setupKind: UnsentKind = {
  name: 'measurementSetup',
  refusal: 'Measurement Setup Not Saved',
  save,
};

const waitingIn = (workspace: Workspace) =>
  unsent.of(workspace).changes.find(({ kind }) => kind === setupKind.name)?.record as
    | SetupChange
    | undefined;

export const measurementSetupLoader = loader({
  what: 'measurement setup',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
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
  measurementSetup.change(workspace, { measurementTemplate: fields });
  try {
    await saveRecord(workspace, setupKind, workspace.me, { fields, known });
  } catch (error) {
    measurementSetup.change(workspace, { measurementTemplate: earlier });
    // Perhaps another phone has changed it meanwhile.
    void workspace.refresh();
    throw error;
  }
}

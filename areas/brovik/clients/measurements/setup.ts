import { fieldsOf } from '@/base/fields';
import {
  getBrovikMeasurementSetup,
  type MeasurementField,
  upsertBrovikMeasurementSetup,
} from '../../records/people/measurements';
import { frame } from '../../workspace/frame';
import { loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import { saveRecord, unsent } from '../../workspace/unsent';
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

export const setupKind: UnsentKind = {
  name: 'measurementSetup',
  refusal: 'Measurement Setup Not Saved',
  save: ({ me }, { fields }) => upsertBrovikMeasurementSetup(me, fields as MeasurementField[]),
};

const isWaiting = (workspace: Workspace) =>
  unsent.of(workspace).changes.some(({ kind }) => kind === setupKind.name);

export const measurementSetupLoader = loader({
  what: 'measurement setup',
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
  load: ({ me }) => getBrovikMeasurementSetup(me),
  take(workspace, stored) {
    if (isWaiting(workspace)) return;
    const fields = stored?.fields ?? fieldsOf(stored?.payload).fields;
    measurementSetup.change(workspace, {
      measurementTemplate: Array.isArray(fields) ? fields : [],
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
  measurementSetup.change(workspace, { measurementTemplate: fields });
  try {
    await saveRecord(workspace, setupKind, workspace.me, { fields });
  } catch (error) {
    measurementSetup.change(workspace, { measurementTemplate: earlier });
    // Perhaps another phone has changed it meanwhile.
    void workspace.refresh();
    throw error;
  }
}

/*
 * Connects the measurement editor to the sheet of one client. What is shown is put together by
 * sheetOf from the client, the unsaved drafts, the business's template and the usual unit. Values,
 * unit and field changes go back through the worksheet functions, so the editor gets them again as
 * new entries on the next render.
 */
import type { BrovikClient } from '../../../records/people/clients';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { newField } from '../../measurements/fields';
import { measurementSetup } from '../../measurements/setup';
import {
  changeSheet,
  chooseUnit,
  enterValue,
  sheetOf,
  usualUnitOf,
  worksheet,
} from '../../measurements/worksheet';
import type { FieldChange } from './FieldSheet';
import { MeasurementEditor } from './MeasurementEditor';

interface ClientMeasurementsProps {
  /**
   * Without own fields the editor gets no onFields, and with it go the add and edit buttons.
   */
  client: BrovikClient;
  /** Off where one only measures. */
  hasOwnFields?: boolean;
  children?: React.ReactNode;
}

/** The measurements of one client, with fields of their own. */
export function ClientMeasurements({
  client,
  hasOwnFields = true,
  children,
}: ClientMeasurementsProps) {
  const workspace = useWorkspace();
  const drafts = useSlice(worksheet, (now) => now.drafts);
  const template = useSlice(measurementSetup, (now) => now.measurementTemplate);
  const usualUnit = useSlice(worksheet, () => usualUnitOf(workspace));
  const { entries, unit } = sheetOf(client, drafts, template, usualUnit);

  // Being async, it turns an error thrown by changeSheet into a rejection, which the field sheet
  // needs to stay open and show the problem.
  async function changeFields({ entry: changed, next }: FieldChange) {
    // Without an entry a new field with an empty value is added at the end. With one, the field
    // keeps its place, id and value and takes the new label and category, or is dropped if next is
    // null.
    changeSheet(workspace, client, (sheet) => ({
      entries: changed
        ? sheet.entries.flatMap((entry) => {
            // Both have to match, as the id can be missing. Two entries without an id are then
            // told apart by label alone: undefined equals undefined, so "Neck" is changed and
            // "Bicep" is left.
            if (entry.label !== changed.label || entry.id !== changed.id) return [entry];
            return next ? [{ ...entry, ...next }] : [];
          })
        : [...sheet.entries, { ...newField(next?.label ?? '', next?.category ?? ''), value: '' }],
    }));
  }

  return (
    <MeasurementEditor
      entries={entries}
      unit={unit}
      onUnit={(chosen) => chooseUnit(workspace, client, chosen)}
      onValue={({ label }, value) => enterValue(workspace, client, label, value)}
      onFields={hasOwnFields ? changeFields : undefined}
      removedFrom={`${client.fullName}'s profile only`}
      owner={client.id}
    >
      {children}
    </MeasurementEditor>
  );
}

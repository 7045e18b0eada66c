/*
 * Holds two screens around the same measurement editor: one where a business sets which fields it
 * measures, and one where an individual enters their own measurements. Both take their fields
 * through shownFields, which has something to show even when nothing is stored yet, and both turn
 * a field change into a complete new list with changedFields. The business saves its template
 * through tasks that can fail and be tried again. The individual's input is written to the
 * ownMeasurements slice as it is typed.
 */
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { PageFooter } from '@/ui/PageFooter';
import { ScreenHeader } from '@/ui/ScreenHeader';
import type { MeasurementField } from '../../../records/people/measurements';
import { workspaceAlert } from '../../../workspace/alerts';
import { businessForm } from '../../../workspace/business/business';
import { RecordsStatus } from '../../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import { newField } from '../../measurements/fields';
import {
  changeOwnMeasurements,
  enterOwnValue,
  ownMeasurements,
  ownMeasurementsLoader,
} from '../../measurements/ownMeasurements';
import { measurementSetup, saveTemplate, shownFields } from '../../measurements/setup';
import type { FieldChange } from './FieldSheet';
import { MeasurementEditor } from './MeasurementEditor';
import { MeasurementsTitle } from './MeasurementsTitle';

/** The first change of an empty list keeps the fields that are shown in its place. */
function changedFields(
  fields: readonly MeasurementField[],
  { entry, next }: FieldChange,
): MeasurementField[] {
  // A new field goes to the end. With neither an entry nor a next, the list is copied unchanged.
  if (!entry) return next ? [...fields, newField(next.label, next.category)] : [...fields];
  return fields.flatMap((field) => {
    // Fields are matched by id alone, so two with the same label stay separate.
    if (field.id !== entry.id) return [field];
    // The id survives a rename, which is what keeps stored values attached to the field.
    return next ? [{ ...field, ...next }] : [];
  });
}

/** Which measurements the business takes of its clients. */
export function MeasurementSetupScreen() {
  const workspace = useWorkspace();
  // These may be the fields shown in place of an empty template, so don't take them as proof that
  // something is stored.
  const fields = shownFields(useSlice(measurementSetup, (now) => now.measurementTemplate));
  const saving = useTask('The measurement setup could not be saved.');
  // Returns to the settings menu by changing the form's state. The header's arrow and useBack
  // share it, so both lead to the same place.
  const close = () => businessForm.change(workspace, { settingsPage: 'menu' });
  useBack(close);
  // New clients get these fields, also if the business has changed none of them.
  const save = async () => {
    // Leaves the page only if the task succeeded; after a failure the page stays and the footer
    // shows the problem. The list is copied because fields is read-only.
    if (await saving.run(() => saveTemplate(workspace, [...fields]))) close();
  };
  // The editor works with entries, so each field gets an empty value, and without onValue no box
  // shows it. Field changes are saved at once, and the returned promise lets the field sheet
  // report a failure itself.
  return (
    <View style={styles.fill}>
      <ScreenHeader
        title="Measurement Setup"
        note={`Precision tailoring metrics — ${fields.length} fields`}
        onBack={close}
      />
      <WorkspacePage>
        <MeasurementEditor
          entries={fields.map((field) => ({ ...field, value: '' }))}
          onFields={(change) => saveTemplate(workspace, changedFields(fields, change))}
          removedFrom="what new clients are measured by"
          owner="all"
        />
      </WorkspacePage>
      <PageFooter>
        {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
        <Button label="Save Measurement Setup" busy={saving.isBusy} onPress={() => void save()} />
      </PageFooter>
    </View>
  );
}

/** The client's own body. */
export function OwnMeasurementsScreen() {
  const workspace = useWorkspace();
  const own = useSlice(ownMeasurements, (now) => now);
  const fields = shownFields(own.individualMeasurementSetupFields);
  // A field without a stored value gives an empty string. Fields and values are separate lists
  // joined by id.
  const valueOf = (id: string) =>
    own.individualMeasurements.find((value) => value.id === id)?.value ?? '';

  // Changes fields and values in a single step, so no state is seen in between where a field is
  // gone but its value remains. Adding a field creates no value; valueOf covers that until
  // something is typed.
  async function changeFields(change: FieldChange) {
    const { entry, next } = change;
    changeOwnMeasurements(workspace, ({ individualMeasurements: values }) => ({
      individualMeasurementSetupFields: changedFields(fields, change),
      individualMeasurements: values.flatMap((value) => {
        // A rename copies the new label and category into the stored value as well, and a removal
        // takes the value with it.
        if (!entry || value.id !== entry.id) return [value];
        return next ? [{ ...value, ...next }] : [];
      }),
    }));
  }

  // Former versions of the app don't say whether the values that they left were loaded.
  if (!own.hasLoaded && !own.individualMeasurements.length) {
    // Shown in place of the editor, so nobody types into empty boxes before their own values have
    // arrived. Loaded data or a single value is enough to get past this.
    return (
      <WorkspacePage>
        <RecordsStatus
          loader={ownMeasurementsLoader}
          records={[]}
          empty={{ icon: 'resize-outline', title: 'No measurements yet' }}
        />
      </WorkspacePage>
    );
  }

  // The values are already in the slice from typing. What this adds is the list of fields as
  // shown, so it becomes the person's own, and then the confirmation.
  function save() {
    changeOwnMeasurements(workspace, () => ({ individualMeasurementSetupFields: [...fields] }));
    workspaceAlert(
      workspace,
      'success',
      'Measurements Saved',
      'Your measurements are saved on this phone and will synchronize with your Orvanta account.',
    );
  }

  // No owner is passed, so the field drafts go under the editor's default "own", apart from the
  // "all" of the business setup.
  return (
    <View style={styles.fill}>
      <WorkspacePage>
        <MeasurementsTitle count={fields.length} />
        <MeasurementEditor
          entries={fields.map((field) => ({ ...field, value: valueOf(field.id) }))}
          unit={own.individualMeasurementUnit}
          onUnit={(unit) =>
            changeOwnMeasurements(workspace, () => ({ individualMeasurementUnit: unit }))
          }
          onValue={(entry, value) => {
            // The editor hands back its own entry, while enterOwnValue takes the field, so it is
            // looked up by id. An entry with no matching field is ignored.
            const field = fields.find(({ id }) => id === entry.id);
            if (field) enterOwnValue(workspace, field, value);
          }}
          onFields={changeFields}
          removedFrom="your measurements"
        />
      </WorkspacePage>
      <PageFooter>
        <Button label="Save My Measurements" onPress={save} />
      </PageFooter>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
});

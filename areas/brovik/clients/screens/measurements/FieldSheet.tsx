/*
 * Opens a sheet to add, change or delete one measurement field, and hands the result to its owner
 * as a FieldChange. It doesn't know where fields are stored: onChange does the work, and its
 * promise decides whether the sheet closes. The typed name and category are held as a draft, which
 * is dropped only after a successful change.
 */
import { useState } from 'react';

import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ChipChoices } from '@/ui/forms/Choices';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Sheet } from '@/ui/Sheet';
import { TextField } from '@/ui/TextField';
import type { BrovikMeasurementEntry } from '../../../records/people/clients';
import { MEASUREMENT_CATEGORIES } from '../../measurements/fields';

/** A new field, or what becomes of one: null takes it away. */
export interface FieldChange {
  /**
   * No entry with a next adds a field, both together change it, and an entry with null removes it.
   */
  entry?: BrovikMeasurementEntry;
  next: { label: string; category: string } | null;
}

interface FieldSheetProps {
  isOpen: boolean;
  /** The field to change. Without one, a new one is added. */
  entry?: BrovikMeasurementEntry;
  /**
   * Ends the sentence "Neck will be removed from …", so it has to read as the end of one.
   */
  removedFrom: string;
  /**
   * Part of the draft's key, so it must differ between people whose drafts should stay apart.
   */
  owner: string;
  onChange: (change: FieldChange) => Promise<void>;
  onClose: () => void;
}

/**
 * Keeps isOpen to itself and passes the rest to the form, where the hooks for the draft and the
 * task live.
 */
export function FieldSheet({ isOpen, entry, onClose, ...form }: FieldSheetProps) {
  return (
    <Sheet
      visible={isOpen}
      title={entry ? 'Edit Field' : 'New Measurement Field'}
      onClose={onClose}
    >
      <FieldForm entry={entry} onClose={onClose} {...form} />
    </Sheet>
  );
}

/** What can't be saved keeps the sheet open, with the reason. */
function FieldForm({
  entry,
  removedFrom,
  owner,
  onChange,
  onClose,
}: Omit<FieldSheetProps, 'isOpen'>) {
  // The key joins owner and label: "measurement-field:all:Neck" for a change,
  // "measurement-field:all:" for a new field. It uses the entry's stored label and not the typed
  // one, so it stays the same during typing. An empty category falls back to "Upper Body", so that
  // a chip is selected from the start.
  const [field, setField, dropField] = useDraft(
    `measurement-field:${owner}:${entry?.label ?? ''}`,
    {
      label: entry?.label ?? '',
      category: entry?.category || 'Upper Body',
    },
  );
  const [isRemoving, setRemoving] = useState(false);
  const saving = useTask('The field could not be saved.');

  // The one way out for adding, changing and deleting, so all three share the busy state and the
  // error message.
  async function change(next: FieldChange['next']) {
    // The draft is dropped after onChange has resolved. If it rejects, that step is skipped and
    // what was typed is still there for another try.
    const isDone = await saving.run(async () => {
      await onChange({ entry, next });
      dropField();
    });
    if (isDone) onClose();
  }

  // The question takes the place of the form inside the same sheet. Cancelling returns to the form
  // with the draft as it was. The error is repeated here because the form's own banner isn't shown
  // now.
  if (entry && isRemoving) {
    return (
      <>
        <Confirmation
          sentence="Delete Field?"
          subject={`${entry.label} will be removed from ${removedFrom}.`}
          action="Delete"
          isDangerous
          isBusy={saving.isBusy}
          onConfirm={() => void change(null)}
          onCancel={() => setRemoving(false)}
        />
        {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
      </>
    );
  }
  // For a new field the button waits for a name that is more than spaces.
  return (
    <>
      <TextField
        label="Field Name"
        placeholder="e.g. Neck, Armhole, Bicep..."
        value={field.label}
        onChangeText={(label) => setField({ ...field, label })}
      />
      <ChipChoices
        caption="Category"
        choices={MEASUREMENT_CATEGORIES.map((name) => ({ value: name, label: name }))}
        chosen={field.category}
        onChoose={(category) => setField({ ...field, category })}
      />
      {saving.problem !== '' && <Banner kind="error" message={saving.problem} />}
      <Button
        label={entry ? 'Save Changes' : 'Add Field'}
        trailingIcon="arrow-forward"
        disabled={!entry && !field.label.trim()}
        busy={saving.isBusy}
        onPress={() => void change(field)}
      />
      {entry && <Button kind="danger" label="Delete" onPress={() => setRemoving(true)} />}
    </>
  );
}

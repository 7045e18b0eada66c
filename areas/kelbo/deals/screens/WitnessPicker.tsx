/*
 * Lets somebody choose one of their contacts as witness for a draft version, in three stages: a
 * button, a searchable list and a confirmation. The stage follows from `candidates` and `chosen`
 * alone, checked in that order. Contacts are loaded anew each time the picker opens. The
 * nomination itself is left to the parent, whose answer decides whether the picker closes.
 */
import { useState } from 'react';

import type { LocalContact } from '@/areas/people/contacts/localContacts';
import { PlainFailure } from '@/base/failure';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Confirmation } from '@/ui/forms/Confirmation';
import { Text } from '@/ui/Text';
import { PanelInput } from '../../workspace/screens/kit';
import { loadWitnessCandidates, searchCandidates } from '../witnessCandidates';

const unreadable = 'Your Orvanta contacts could not be loaded.';

interface WitnessPickerProps {
  /** On the button that opens it. */
  begin: string;
  /**
   * Only named in the confirmation; `onNominate` gets just the contact, so the parent has to know
   * the version itself.
   */
  version: number;
  /**
   * The parent is nominating. Loading the contacts has its own busy state in `task`.
   */
  isBusy: boolean;
  disabled: boolean;
  /** Returns whether it has worked. */
  onNominate: (contact: LocalContact) => Promise<boolean>;
}

export function WitnessPicker({
  begin,
  version,
  isBusy,
  disabled,
  onNominate,
}: WitnessPickerProps) {
  // Null means closed, whereas an empty list means open without contacts to offer.
  const [candidates, setCandidates] = useState<readonly LocalContact[] | null>(null);
  const [chosen, setChosen] = useState<LocalContact | null>(null);
  const [search, setSearch] = useState('');
  const task = useTask(unreadable);

  const open = () =>
    task.run(async () => {
      // Closing leaves the search text behind, so it is cleared here before the list shows again.
      setSearch('');
      // The cause goes to the log, and the user sees the plain sentence. `candidates` stays null,
      // so the opening button remains for another try.
      const found = await loadWitnessCandidates().catch((error) => {
        console.warn('[Kelbo] contacts', error);
        throw new PlainFailure(unreadable);
      });
      setCandidates(found);
    });
  function close() {
    setChosen(null);
    setCandidates(null);
  }

  if (!candidates) {
    return (
      <>
        {task.problem !== '' && <Banner kind="error" message={task.problem} />}
        <Button
          compact
          kind="outlined"
          label={begin}
          busy={task.isBusy}
          disabled={disabled}
          onPress={() => void open()}
        />
      </>
    );
  }
  if (chosen) {
    return (
      <Confirmation
        sentence={`Nominate ${chosen.name} for draft version ${version}.`}
        action="Confirm witness nomination"
        cancelLabel="Cancel witness selection"
        isBusy={isBusy}
        onConfirm={async () => {
          // If the nomination hasn't worked, the choice is kept and can be confirmed again.
          if (await onNominate(chosen)) close();
        }}
        onCancel={close}
      />
    );
  }
  const found = searchCandidates(candidates, search);
  return (
    <>
      <PanelInput placeholder="Find an Orvanta contact" value={search} onChange={setSearch} />
      {found.length === 0 && (
        <Text variant="note" color="mutedText">
          No matching Orvanta contacts.
        </Text>
      )}
      {found.map((contact) => (
        <Button
          key={contact.ovUserId}
          compact
          kind="outlined"
          label={`Select ${contact.name}`}
          disabled={disabled}
          onPress={() => setChosen(contact)}
        />
      ))}
      <Button
        compact
        kind="outlined"
        label="Cancel witness selection"
        disabled={disabled}
        onPress={close}
      />
    </>
  );
}

/*
 * Lets the applicant type a NIN and save it through the documents object. The typed number stays
 * in this component's state until saveNin reports success, and is then cleared. Whether the field
 * or an explanation appears depends on open.nin.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { type Documents, describeDocuments } from '../../documents/documents';
import { saveNin } from '../../documents/steps';
import { Notice } from '../pieces';

/**
 * Used both to cut the input and as the least length that can be saved, so together they admit
 * exactly 11 digits.
 */
const ninLength = 11;

/** A saved number is only shown masked. */
export function NinEntry({ documents }: { documents: Documents }) {
  const state = useStore(documents.store);
  // Holds digits only. Pasting "123 4567-8901 2" drops the spaces and the dash, leaving 12 digits,
  // and the cut makes it 12345678901.
  const [nin, setNin] = useState('');
  const [isShown, setShown] = useState(false);
  const saved = state.progress?.nin;
  // Any running task on the documents blocks saving, but only "nin" makes the button itself look
  // busy.
  const { busy } = useStore(documents.tasks.store);
  const { open } = describeDocuments(state);

  async function save() {
    // After a failure the draft stays in the field, so it can be tried again without retyping.
    if (!(await saveNin(documents, nin))) return;
    setNin('');
    // Hides the input again, so the next number typed isn't readable from the start.
    setShown(false);
  }

  return (
    <>
      {saved && (
        <Notice
          text={`Saved for this case: ${saved.masked}\nVerification: ${saved.status || 'not verified'}. Saved does not mean verified.`}
        />
      )}
      {open.nin ? (
        <>
          <TextField
            hidesLabel
            label="11 digit National Identification Number"
            placeholder="11-digit NIN"
            keyboardType="number-pad"
            autoComplete="off"
            secureTextEntry={!isShown}
            value={nin}
            onChangeText={(text) => setNin(text.replace(/\D/g, '').slice(0, ninLength))}
            right={
              <IconButton
                icon={isShown ? 'eye-off-outline' : 'eye-outline'}
                label={isShown ? 'Hide NIN' : 'Show NIN'}
                size={20}
                onPress={() => setShown(!isShown)}
              />
            }
          />
          <Button
            kind="quiet"
            label={saved ? 'Update saved NIN' : 'Save NIN securely'}
            busy={busy.includes('nin')}
            busyLabel="Saving securely…"
            disabled={nin.length < ninLength || busy.length > 0}
            onPress={save}
          />
        </>
      ) : (
        <Text variant="note" color="mutedText">
          {saved
            ? 'Your saved NIN is protected. Ridaviv Ozozaz must reopen identity-document correction before replacing it.'
            : 'NIN entry is unavailable while this case is under review.'}
        </Text>
      )}
    </>
  );
}

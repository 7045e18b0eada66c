/*
 * Asks the owner to type the group's name before the group is deleted for everyone. The sheet
 * keeps just the typed text; on the danger button it hands the shown name and that text to
 * deleteForEveryone and closes if the answer is truthy. Whether a deletion runs is read from the
 * group's own tasks under 'delete', and while it does the field and Cancel are locked.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { deleteForEveryone } from '../../info/endings';
import type { OpenGroup } from '../../openGroup';

interface DeleteGroupSheetProps {
  group: OpenGroup;
  /** What the chat calls the group until it is loaded. */
  knownName: string;
  isOpen: boolean;
  onClose: () => void;
}

/** The owner types the group's name, as nothing brings the group back. */
export function DeleteGroupSheet({ group, knownName, isOpen, onClose }: DeleteGroupSheetProps) {
  const [typed, setTyped] = useState('');
  const { isBusy: isDeleting } = useTaskOf(group.tasks, 'delete');
  // An empty loaded name falls back to knownName as well as a missing one. The trimmed result is
  // both what the owner sees and what deleteForEveryone receives, so the two can't differ by outer
  // spaces.
  const name = useStore(group.store, (state) => state.groupInfo?.group_name || knownName).trim();
  function close() {
    // The sheet calls this too, not just Cancel, so disabling that button alone would not keep the
    // sheet open during a deletion.
    if (isDeleting) return;
    setTyped('');
    onClose();
  }
  async function remove() {
    // A falsy answer leaves the sheet open with the typed text kept, so the owner can correct it
    // and press again.
    if (await deleteForEveryone(group, name, typed)) onClose();
  }
  return (
    <Sheet visible={isOpen} title="Delete Group for everyone?" onClose={close}>
      <Text color="softText">
        This is an Owner-level action. It stops all future Group activity, revokes memberships and
        future encryption access, and removes the Group from active lists.
      </Text>
      <Text variant="note" color="mutedText">
        Type the exact Group name to confirm:
      </Text>
      <Text variant="strong">{name}</Text>
      <TextField
        hidesLabel
        label="Exact Group name"
        placeholder="Exact Group name"
        editable={!isDeleting}
        value={typed}
        onChangeText={setTyped}
      />
      <ButtonRow>
        <Button kind="quiet" label="Cancel" disabled={isDeleting} onPress={close} />
        <Button
          kind="danger"
          label="Delete Group"
          busy={isDeleting}
          onPress={() => void remove()}
        />
      </ButtonRow>
    </Sheet>
  );
}

/*
 * Edits a single text of the open group and keeps unsaved input as a draft. Typing goes to the
 * draft, saving goes through a task that provides the busy state and the error message, and both
 * ways out end in onClose. The draft is dropped on cancel and after a successful save, so a failed
 * save leaves the typed text in the field.
 */
import { StyleSheet, View } from 'react-native';

import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { useOpenGroup } from './groupContext';

interface TextEditorProps {
  label: string;
  placeholder: string;
  /**
   * Expected without outer spaces: save compares it with the trimmed input, so an initial text
   * such as "Chess " could never count as unchanged.
   */
  initial: string;
  maxLength: number;
  multiline?: boolean;
  saveLabel: string;
  failure: string;
  /**
   * Receives the text as typed, not trimmed. It has to reject on failure, since that is what keeps
   * the draft and the editor open.
   */
  onSave: (text: string) => Promise<void>;
  /** Called when it is saved or cancelled. */
  onClose: () => void;
}

/** Changes one text of the group in its place. */
export function TextEditor({
  label,
  placeholder,
  initial,
  maxLength,
  multiline = false,
  saveLabel,
  failure,
  onSave,
  onClose,
}: TextEditorProps) {
  const { conversationId } = useOpenGroup();
  // The key joins label and conversation, so drafts of two groups, or of two differently labelled
  // texts in one group, stay apart. Changing a label also changes where its draft is found.
  const [text, setText, dropText] = useDraft(`${label}:${conversationId}`, initial);
  const { problem, isBusy, run, clear } = useTask(failure);
  const cancel = () => {
    dropText();
    onClose();
  };
  const save = async () => {
    // The members read of each change.
    if (text.trim() === initial) return cancel();
    // Dropping the draft is part of the task and follows the save: if onSave rejects, this line is
    // never reached and the input survives.
    const send = async () => {
      await onSave(text);
      dropText();
    };
    // The editor closes only when run reports success; otherwise it stays open and shows the
    // problem at the field until the next keystroke clears it.
    if (await run(send)) onClose();
  };
  return (
    <View style={styles.editor}>
      <TextField
        hidesLabel
        autoFocus
        label={label}
        placeholder={placeholder}
        maxLength={maxLength}
        multiline={multiline}
        editable={!isBusy}
        error={problem}
        value={text}
        onChangeText={(typed) => {
          setText(typed);
          clear();
        }}
      />
      {multiline && (
        <Text variant="caption" color="mutedText" style={styles.count}>
          {text.length}/{maxLength}
        </Text>
      )}
      <ButtonRow>
        <Button compact kind="quiet" label="Cancel" disabled={isBusy} onPress={cancel} />
        <Button compact label={saveLabel} busy={isBusy} onPress={() => void save()} />
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({
  editor: { alignSelf: 'stretch', gap: spacing.small },
  count: { alignSelf: 'flex-end' },
});

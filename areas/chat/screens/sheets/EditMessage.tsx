/*
 * Lets the writer change the text of a message in a sheet and sends the change as one task. The
 * text lives in a draft stored under the message's id, and it is dropped only after a successful
 * save or by Cancel. A failed save therefore leaves both the sheet and the typed words in place.
 */
import type { ChatMessage } from '@/areas/messages/records';
import { isPlainDocument } from '@/areas/richText';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { useDraft } from '@/store/useDraft';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { editableTextOf, saveEdit } from '../..';
import { useChat, useChatScreen } from '../chatContext';

interface EditMessageProps {
  message: ChatMessage;
  onClose: () => void;
}

/** Stays open with its text until the change is accepted, or waits for a connection. */
export function EditMessage({ message, onClose }: EditMessageProps) {
  const { chat } = useChatScreen();
  const isReady = useChat((state) => state.chatKeyReady);
  // The key contains the message id, so drafts of two messages don't mix.
  const [text, setText, dropText] = useDraft(`edit:${message.id}`, editableTextOf(message));
  const { isBusy: isSaving, run } = useTask('The message could not be changed.', {
    alertTitle: 'Edit message',
  });

  async function save() {
    // Checked before the task starts: without the chat key nothing is sent, and the sheet stays
    // open with its text.
    if (!isReady) {
      return brovikAlertAlert(
        'Edit unavailable',
        'Secure chat is still preparing. Please try again in a moment.',
      );
    }
    const send = async () => {
      await saveEdit(chat, message, text);
      // Reached only when saveEdit has resolved; an error skips it and keeps the draft.
      dropText();
    };
    if (await run(send)) onClose();
  }

  // Unlike Cancel, the sheet's own onClose leaves the draft alone.
  function cancel() {
    dropText();
    onClose();
  }

  return (
    <Sheet visible title="Edit message" onClose={onClose}>
      <TextField
        hidesLabel
        autoFocus
        multiline
        label="Message text"
        placeholder="Edit message..."
        autoCapitalize="sentences"
        value={text}
        onChangeText={setText}
      />
      {!isPlainDocument(message.richDocument) && (
        <Text variant="note" color="mutedText">
          Only the words are kept: saving removes formatting, tables and pictures.
        </Text>
      )}
      <ButtonRow>
        <Button label="Cancel" kind="quiet" onPress={cancel} />
        <Button label="Save" busy={isSaving} disabled={!text.trim()} onPress={save} />
      </ButtonRow>
    </Sheet>
  );
}

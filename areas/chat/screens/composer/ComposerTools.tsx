/*
 * Shows the row of buttons beside the send button: a switch for further tools, one for formatting
 * and one for the full-screen editor. The switch reveals attachments, voice notes and video notes,
 * each of which closes the tools again when pressed. Formatting is kept in the chat's store, where
 * the rest of the composer can see it, while the open or closed state of tools, sheet and recorder
 * stays local.
 */
import { memo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { sizes } from '@/ui/theme';
import { startVoiceNote } from '../../media/voiceNote';
import { useChat, useChatScreen } from '../chatContext';
import { AttachmentSheet } from './AttachmentSheet';
import { OrvantaVideoNoteRecorder } from './OrvantaVideoNoteRecorder';

interface ComposerToolsProps {
  /** A file is on its way: what else could be sent waits. */
  uploading: boolean;
  /**
   * Needs a stable identity between renders, or the memo below has no effect; the composer wraps
   * it in useCallback for that.
   */
  onExpand: () => Promise<void>;
}

/** What else a message can be. Memoised: sending a text doesn't change it. */
export const ComposerTools = memo(function ComposerTools({
  uploading,
  onExpand,
}: ComposerToolsProps) {
  const { chat } = useChatScreen();
  const richMode = useChat((state) => state.richMode);
  const isSending = useChat((state) => state.sending);
  // An upload hides the tools without resetting this, so a row that was open comes back when the
  // upload ends.
  const [toolsOpen, setToolsOpen] = useState(false);
  const [isAttaching, setAttaching] = useState(false);
  const [isFilming, setFilming] = useState(false);
  return (
    <>
      {uploading ? (
        <View accessibilityLabel="Uploading" style={[styles.tool, styles.busy]}>
          <Spinner size={18} />
        </View>
      ) : (
        <IconButton
          style={styles.tool}
          icon={toolsOpen ? 'close' : 'add'}
          label={toolsOpen ? 'Hide message tools' : 'Show message tools'}
          size={26}
          color={toolsOpen ? 'accent' : 'mutedText'}
          onPress={() => setToolsOpen(!toolsOpen)}
        />
      )}
      <IconButton
        style={styles.tool}
        icon="text"
        label={richMode ? 'Hide rich text formatting' : 'Show rich text formatting'}
        size={20}
        color={richMode ? 'accent' : 'mutedText'}
        onPress={() => {
          // Switching formatting on or off also folds the further tools away.
          setToolsOpen(false);
          chat.store.setState({ richMode: !richMode });
        }}
      />
      <IconButton
        style={styles.tool}
        icon="expand"
        label="Open full screen rich text editor"
        size={20}
        color="mutedText"
        onPress={() => void onExpand()}
      />
      {toolsOpen && !uploading && (
        <>
          <IconButton
            style={styles.tool}
            icon="attach"
            label="Attachments"
            size={22}
            color="mutedText"
            onPress={() => {
              // The sheet is rendered outside the tools' block, so closing the tools doesn't
              // unmount it.
              setToolsOpen(false);
              setAttaching(true);
            }}
          />
          <IconButton
            style={styles.tool}
            icon="mic"
            label="Record audio note"
            size={22}
            color="mutedText"
            disabled={isSending}
            onPress={() => {
              setToolsOpen(false);
              // Once the store holds a voice recording, the composer shows its recorder bar and
              // unmounts this whole row, local state included.
              void startVoiceNote(chat);
            }}
          />
          <IconButton
            style={styles.tool}
            icon="videocam-outline"
            label="Record video note"
            size={22}
            color="mutedText"
            disabled={isSending}
            onPress={() => {
              setToolsOpen(false);
              // Only opens the recorder's overlay; the camera is mounted inside it while it is
              // visible. Like the voice note, this is disabled while a message is being sent,
              // whereas attachments can still be chosen.
              setFilming(true);
            }}
          />
        </>
      )}
      <OrvantaVideoNoteRecorder visible={isFilming} onClose={() => setFilming(false)} />
      <AttachmentSheet isOpen={isAttaching} onClose={() => setAttaching(false)} />
    </>
  );
});

const styles = StyleSheet.create({
  // The narrowest phones have a little less room than all of them take.
  tool: { flexShrink: 1 },
  busy: { width: sizes.touch, alignItems: 'center' },
});

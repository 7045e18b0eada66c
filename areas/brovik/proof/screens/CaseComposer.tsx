/*
 * Writes text into a case and adds media, documents and voice notes to it. The typed text and a
 * finished voice note live in the cases slice under the case id, while a running recording belongs
 * to this component and is stopped when it unmounts. A voice note is recorded, kept in the slice
 * and then sent, and as long as one is kept the person can send it again or discard it. Failures
 * of the two tasks appear in one banner.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { PlainFailure } from '@/base/failure';
import { pickDocument } from '@/platform/media/documentPicker';
import { pickMedia, requestLibraryPermission } from '@/platform/media/imageLibrary';
import { voiceRecorder } from '@/platform/sound/voiceRecorder';
import type { SoundRecording } from '@/platform/sound/voiceRecorder.types';
import { recordSound } from '@/store/recordSound';
import { useTask } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  addDisputeCaseAttachment,
  cases,
  dropVoiceNote,
  keepVoiceNote,
  sendDisputeCaseMessage,
  sendVoiceNote,
  typeCaseMessage,
} from '../cases';

/** Writes into a case, and adds files and voice notes to it. */
export function CaseComposer({ id }: { id: string }) {
  const workspace = useWorkspace();
  const text = useSlice(cases, (now) => now.drafts[id]?.text ?? '');
  // Sending and attaching are separate tasks, so a message can still be sent while an upload runs.
  // Media, documents and voice notes share the second task and so wait for each other.
  const sending = useTask('Unable to send case message.');
  const attaching = useTask('Unable to add attachment.');
  const voice = useVoiceNote();
  const isNoteKept = useSlice(cases, (now) => now.voiceNotes[id] !== undefined);

  const addMedia = () =>
    attaching.run(async () => {
      if (!(await requestLibraryPermission())) {
        throw new PlainFailure('Photo/media permission is required.');
      }
      const picked = await pickMedia(180);
      // Closing the picker without a choice is not an error.
      if (!picked) return;
      // A mime of 'video/mp4' gives 'video', and whatever doesn't start with 'video' is added as
      // an image.
      const kind = picked.mime.startsWith('video') ? 'video' : 'image';
      await addDisputeCaseAttachment(workspace, id, kind, { ...picked, mimeType: picked.mime });
    });

  const addDocument = () =>
    attaching.run(async () => {
      const picked = await pickDocument(['*/*']);
      if (picked) await addDisputeCaseAttachment(workspace, id, 'document', picked);
    });

  const toggleVoiceNote = () =>
    attaching.run(async () => {
      // The same button starts and stops. Returning the start makes the task wait for it, so a
      // refused microphone permission shows up in the banner.
      if (!voice.isRecording) return voice.start();
      const sound = await voice.stop();
      if (!sound) return;
      // Kept before it is sent, so sending needs only the case id and Send Again can repeat it
      // without a new recording.
      await keepVoiceNote(workspace, id, sound);
      await sendVoiceNote(workspace, id);
    });

  // If both tasks have failed, the problem with the message is the one shown.
  const problem = sending.problem || attaching.problem;
  return (
    <View style={styles.composer}>
      {problem !== '' && <Banner kind="error" message={problem} />}
      {isNoteKept && !attaching.isBusy && (
        <View style={styles.line}>
          <Text variant="note" style={styles.words}>
            Your voice note has not been sent.
          </Text>
          <Button
            compact
            kind="dangerLink"
            label="Discard"
            onPress={() => dropVoiceNote(workspace, id)}
          />
          <Button
            compact
            kind="quiet"
            label="Send Again"
            onPress={() => void attaching.run(() => sendVoiceNote(workspace, id))}
          />
        </View>
      )}
      <View style={styles.line}>
        <IconButton
          icon="image-outline"
          label="Add a photo or video"
          disabled={attaching.isBusy || voice.isRecording}
          onPress={() => void addMedia()}
        />
        <IconButton
          icon={voice.isRecording ? 'stop-circle' : 'mic-outline'}
          label={voice.isRecording ? 'Send the voice note' : 'Record a voice note'}
          disabled={attaching.isBusy || isNoteKept}
          onPress={() => void toggleVoiceNote()}
        />
        <IconButton
          icon="document-outline"
          label="Add a document"
          disabled={attaching.isBusy || voice.isRecording}
          onPress={() => void addDocument()}
        />
        <Text variant="caption" color="mutedText" style={styles.words}>
          {voice.isRecording
            ? 'Recording voice note… tap stop'
            : 'Conversation attachments are not automatically formal evidence.'}
        </Text>
        {attaching.isBusy && <Spinner />}
      </View>
      <TextField
        multiline
        hidesLabel
        label="Message"
        placeholder="Write in the Tovrin case…"
        maxLength={5000}
        value={text}
        onChangeText={(typed) => typeCaseMessage(workspace, id, typed)}
        right={
          <IconButton
            icon="arrow-up"
            label="Send"
            color="accent"
            disabled={!text.trim() || sending.isBusy}
            onPress={() => void sending.run(() => sendDisputeCaseMessage(workspace, id))}
          />
        }
      />
    </View>
  );
}

/** A recording ends with the case that it was made for. */
function useVoiceNote() {
  // A ref and not state, so that the cleanup at unmount reaches the recording that is running
  // then.
  const recording = useRef<SoundRecording | null>(null);
  // Lets a start that is still waiting find out that the component has gone.
  const isClosed = useRef(false);
  const [isRecording, setRecording] = useState(false);

  useEffect(() => {
    // React can run an effect again after its cleanup, as Strict Mode does in development. The ref
    // would still say closed then, and each new recording would be stopped at once.
    isClosed.current = false;
    return () => {
      isClosed.current = true;
      // A cleanup can't be awaited, so a failure to stop is caught and logged here.
      recording.current
        ?.stop()
        .catch((error) => console.warn('[Brovik] voice note not stopped', error));
      recording.current = null;
    };
  }, []);

  return {
    isRecording,
    async start() {
      if (!(await voiceRecorder.requestPermission())) {
        throw new PlainFailure('Microphone permission is required for a voice note.');
      }
      const started = await recordSound();
      // The case may have been closed while the permission or the start was pending. The cleanup
      // found no recording at that moment, so this one must be stopped here or it would go on
      // unseen.
      if (isClosed.current) {
        await started.stop();
        return;
      }
      recording.current = started;
      setRecording(true);
    },
    async stop() {
      // The ref is emptied before the wait, so an unmount in the meantime doesn't stop the same
      // recording twice. Without a recording the result is null, and the caller then sends
      // nothing.
      const stopped = recording.current;
      recording.current = null;
      setRecording(false);
      return (await stopped?.stop()) ?? null;
    },
  };
}

const styles = StyleSheet.create({
  composer: { gap: spacing.small, padding: spacing.gutter, paddingTop: spacing.small },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  words: { flexShrink: 1, flexGrow: 1 },
});

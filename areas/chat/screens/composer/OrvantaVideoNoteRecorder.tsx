/*
 * Records, previews and sends a video note in a dark full-screen overlay. The note object owns the
 * state and the actions, and the header, stage, time and footer each subscribe to its store. It
 * goes from preparing the camera through recording to a finished clip, which can be sent or taken
 * again. The overlay keeps a reference to the note so that closing can ask first when something
 * would be lost.
 */
import { type Ref, useImperativeHandle, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { PlayerView } from '@/platform/media/PlayerView';
import { VideoCamera } from '@/platform/media/VideoCamera';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { IconButton } from '@/ui/IconButton';
import { Overlay } from '@/ui/Overlay';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { darkColors, radii, spacing, ThemeColors, useColors } from '@/ui/theme';
import { useOpened } from '@/ui/useOpened';
import { formatNoteDuration } from '../../media/attachment';
import { openVideoNote, type VideoNote } from '../../media/videoNote';
import { useChatScreen } from '../chatContext';
import { askToDiscard } from './askToDiscard';

interface OrvantaVideoNoteRecorderProps {
  visible: boolean;
  onClose: () => void;
}

/** Records a short round video of the person, on the whole screen. */
export function OrvantaVideoNoteRecorder({ visible, onClose }: OrvantaVideoNoteRecorderProps) {
  // Filled by Recorder through its ref. The overlay reads it at the moment of closing, so it
  // needn't render again with each change of the recording.
  const note = useRef<VideoNote | null>(null);
  function leave() {
    // Before a note exists the defaults apply, and closing goes through without a question.
    const { isRecording = false, clip = null } = note.current?.store.getState() ?? {};
    // A running recording counts as well as a finished clip. The overlay's own close request and
    // the header's button both come through here.
    if (isRecording || clip) askToDiscard('video note', onClose);
    else onClose();
  }
  return (
    <Overlay
      statusBarTranslucent
      visible={visible}
      animationType="slide"
      aria-label="Video Note"
      onRequestClose={leave}
    >
      <ThemeColors value={darkColors}>
        {visible && <Recorder ref={note} onLeave={leave} onSent={onClose} />}
      </ThemeColors>
    </Overlay>
  );
}

interface RecorderProps {
  ref: Ref<VideoNote | null>;
  /** Asks first where something was recorded. */
  onLeave: () => void;
  /**
   * Goes straight to onClose: a clip that has been sent is no longer lost by closing, so there is
   * no question to ask.
   */
  onSent: () => void;
}

/**
 * Mounted only while the overlay is visible, so closing unmounts the camera and the preview along
 * with it.
 */
function Recorder({ ref, onLeave, onSent }: RecorderProps) {
  const colors = useColors();
  const { chat } = useChatScreen();
  const { top, bottom } = useSafeAreaInsets();
  const note = useOpened(() => openVideoNote(chat));
  // Hands the note, or null while there is none, to the overlay. On unmounting React clears the
  // ref, so leave() can't see the note of an earlier opening.
  useImperativeHandle<VideoNote | null, VideoNote | null>(ref, () => note);
  // The overlay stays empty until the note has been opened.
  if (!note) return null;
  return (
    <View
      style={[
        styles.screen,
        { backgroundColor: colors.background, paddingTop: top },
        { paddingBottom: bottom + spacing.large },
      ]}
    >
      <Header note={note} onLeave={onLeave} />
      <View style={styles.middle}>
        <Stage note={note} />
        <TimePill note={note} />
      </View>
      <Footer note={note} onSent={onSent} />
    </View>
  );
}

/**
 * The parts get the note itself and not its state. Each subscribes on its own, so the running time
 * doesn't render Recorder again.
 */
interface PartProps {
  note: VideoNote;
}

function Header({ note, onLeave }: PartProps & Pick<RecorderProps, 'onLeave'>) {
  // The camera can't be switched during a recording or while a clip is being previewed; a retake
  // has to drop the clip first.
  const { clip, isRecording } = useStore(note.store);
  return (
    <View style={styles.header}>
      <IconButton icon="close" label="Close video note recorder" color="text" onPress={onLeave} />
      <View style={styles.title}>
        <Text variant="strong">Video Note</Text>
        <Text variant="caption" color="mutedText">
          {clip ? 'Preview before sending' : 'Up to 60 seconds'}
        </Text>
      </View>
      <IconButton
        icon="camera-reverse-outline"
        label="Switch camera"
        color="text"
        disabled={isRecording || clip !== null}
        onPress={note.switchCamera}
      />
    </View>
  );
}

/** In bits per second: a note of a minute has some 15 MB at most. */
const bitRate = 2_000_000;

/**
 * Layers what belongs to the current state within the round frame: the preview player, the live
 * camera, or a spinner until there is a recorder. The camera is keyed by its side, so switching
 * sides mounts a new one, and it is removed as soon as a clip exists. Its callbacks tell the note
 * whether it is ready or has failed.
 */
function Stage({ note }: PartProps) {
  const colors = useColors();
  const { side, isAllowed, recorder, isRecording, clip, preview } = useStore(note.store);
  // The frame turns red for as long as the recording runs.
  const borderColor = isRecording ? colors.danger : colors.outline;
  return (
    <View style={[styles.stage, { borderColor, backgroundColor: colors.surface }]}>
      {preview && <PlayerView player={preview} fit="cover" />}
      {isAllowed && !clip && (
        <VideoCamera
          key={side}
          hasSound
          quality="480p"
          bitRate={bitRate}
          side={side}
          onReady={note.cameraReady}
          onFailure={note.cameraFailed}
        />
      )}
      {!recorder && !clip && (
        <View style={styles.waiting}>
          <Spinner />
          <Text variant="note" color="softText">
            Preparing camera…
          </Text>
        </View>
      )}
    </View>
  );
}

/**
 * Shows the elapsed time, with a red dot during a recording and the note's error below it. An
 * empty string means that there is no error. Digits of equal width keep the pill from jittering as
 * the time counts up.
 */
function TimePill({ note }: PartProps) {
  const colors = useColors();
  const { elapsed, isRecording, error } = useStore(note.store);
  return (
    <>
      <View style={[styles.pill, { backgroundColor: colors.raised }]}>
        {isRecording && <View style={[styles.dot, { backgroundColor: colors.danger }]} />}
        <Text variant="label" style={styles.time}>
          {formatNoteDuration(elapsed)}
        </Text>
      </View>
      {error !== '' && (
        <Text color="dangerText" accessibilityLiveRegion="polite" style={styles.error}>
          {error}
        </Text>
      )}
    </>
  );
}

function Footer({ note, onSent }: PartProps & Pick<RecorderProps, 'onSent'>) {
  const colors = useColors();
  const { scrollToLatest } = useChatScreen();
  const { clip, isRecording, recorder } = useStore(note.store);
  // Busy while one of the note's tasks runs. This blocks a retake during sending, which would take
  // away the clip being sent.
  const { isBusy } = useTaskOf(note.tasks);
  // With a clip the footer offers Retake and Send; without one it is the round record button.
  if (clip) {
    const send = async () => {
      // A failed send keeps the overlay and the clip, so the person can try again.
      if (!(await note.send())) return;
      // Closes the overlay first, then scrolls the chat behind it to the new message.
      onSent();
      scrollToLatest();
    };
    return (
      <View style={styles.choices}>
        <ButtonRow>
          <Button
            kind="quiet"
            icon="trash-outline"
            label="Retake"
            disabled={isBusy}
            onPress={note.retake}
          />
          <Button icon="send" label="Send" busy={isBusy} onPress={() => void send()} />
        </ButtonRow>
      </View>
    );
  }
  // One button starts and stops. It is disabled until the camera has provided a recorder, and the
  // inner shape changes from a disc to a square while recording.
  return (
    <Touchable
      accessibilityLabel={isRecording ? 'Stop video note recording' : 'Record video note'}
      disabled={!recorder}
      feedback="fade"
      onPress={() => (isRecording ? note.stop() : void note.record())}
      style={[styles.record, { borderColor: recorder ? colors.text : colors.disabledText }]}
    >
      <View
        style={[
          isRecording ? styles.square : styles.disc,
          { backgroundColor: recorder ? colors.danger : colors.disabledText },
        ]}
      />
    </Touchable>
  );
}

/**
 * Width and height of the stage; half of it, 147, is the corner radius that makes the square a
 * circle.
 */
const diameter = 294;

/**
 * The record button is 76 wide with a border of 4 on both sides, which leaves 68 inside: the disc
 * of 58 has a gap of 5 all round, the square of 28 one of 20.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', minHeight: 56, padding: spacing.tiny },
  title: { flex: 1, alignItems: 'center' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.medium },
  stage: {
    width: diameter,
    height: diameter,
    borderWidth: 3,
    borderRadius: diameter / 2,
    overflow: 'hidden',
  },
  waiting: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
  },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    paddingVertical: 6,
    paddingHorizontal: spacing.medium,
    borderRadius: radii.round,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
  time: { fontVariant: ['tabular-nums'] },
  error: { paddingHorizontal: spacing.large, textAlign: 'center' },
  choices: { paddingHorizontal: spacing.gutter },
  record: {
    alignSelf: 'center',
    width: 76,
    height: 76,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 4,
    borderRadius: 38,
  },
  disc: { width: 58, height: 58, borderRadius: 29 },
  square: { width: 28, height: 28, borderRadius: 8 },
});

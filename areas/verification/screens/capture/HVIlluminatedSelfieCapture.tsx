/*
 * Covers the screen with a recorder that takes the person from the start button through recording
 * and upload, or to a retake. One capture object holds the state of a single showing: the buttons
 * pass it to the step functions, and the frame, the controls and the error banner each follow its
 * store. The caller hears of the outcome through the callbacks that the object was created with.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { usePhoneInsets } from '@/ui/ClearAbove';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Overlay } from '@/ui/Overlay';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { column, sizes, spacing, useColors } from '@/ui/theme';
import {
  type CaptureCallbacks,
  createCapture,
  type LiveCapture,
  showCapture,
} from '../../capture/capture';
import { poses, recordingSeconds } from '../../capture/recordPoses';
import { askToLeave, retake, startCapture, submit } from '../../capture/steps';
import { CameraFrame } from './CameraFrame';

/**
 * All props but visible are passed on as a group, so a callback added to CaptureCallbacks reaches
 * the capture without a change here.
 */
interface HVIlluminatedSelfieCaptureProps extends CaptureCallbacks {
  visible: boolean;
}

/** A full-screen recorder for the person's face. Starts again each time it is shown. */
export const HVIlluminatedSelfieCapture = ({
  visible,
  ...callbacks
}: HVIlluminatedSelfieCaptureProps) => (visible ? <LiveFaceCapture {...callbacks} /> : null);

/**
 * Mounted only while visible, so hiding it drops the capture and the next showing makes another.
 * The callbacks are taken on the first render alone: functions passed later are ignored, so they
 * must not rely on values that change while the overlay is open.
 */
function LiveFaceCapture(callbacks: CaptureCallbacks) {
  const colors = useColors();
  const insets = usePhoneInsets();
  const [capture] = useState(() => createCapture(callbacks));
  // What showCapture returns becomes the cleanup for when the overlay unmounts.
  useEffect(() => showCapture(capture), [capture]);
  // The selector limits redraws of the whole overlay to changes of the error. The ticking seconds
  // reach the controls and the camera frame through their own subscriptions.
  const error = useStore(capture.store, (state) => state.error);
  // A close request from the system, such as Android's Back button, takes the same route through
  // askToLeave as the close button, so neither skips what it does.
  return (
    <Overlay animationType="slide" onRequestClose={() => askToLeave(capture)}>
      <View
        style={[
          styles.screen,
          {
            backgroundColor: colors.background,
            paddingTop: insets.top,
            paddingBottom: insets.bottom + spacing.medium,
          },
        ]}
      >
        <View style={styles.header}>
          <IconButton icon="close" label="Close live capture" onPress={() => askToLeave(capture)} />
          <View style={styles.fill}>
            <Text variant="heading">Live Face Capture</Text>
            <Text variant="caption" color="mutedText">
              15-second live capture · One automatic comparison image
            </Text>
          </View>
        </View>
        <CameraFrame capture={capture} />
        <View style={styles.controls}>
          <Controls capture={capture} />
          {Boolean(error) && <Banner kind="error" message={error} />}
          <Text variant="caption" color="mutedText" style={styles.centred}>
            One private video plus an image selected from that video. Both require review; no
            automatic identity approval.
          </Text>
        </View>
      </View>
    </Overlay>
  );
}

/**
 * Chooses the content under the picture by phase. The order matters: a review without evidence
 * must be caught before the general review case, or the submit button would appear with no
 * recording behind it. A phase that isn't named here falls through to the start button.
 */
function Controls({ capture }: { capture: LiveCapture }) {
  const { phase, isCameraReady, pose, seconds, isVoiceMissing, evidence, progress } = useStore(
    capture.store,
  );
  // The pose is an index into poses, and one outside the list gives an empty label and no crash. A
  // missing voice removes the note on guidance from the line and adds the warning, but the
  // recording view stays.
  if (phase === 'recording') {
    return (
      <>
        <Work label={poses[pose]?.label ?? ''}>
          {`${seconds} / ${recordingSeconds} seconds${isVoiceMissing ? '' : ' · Voice guidance is active'}`}
        </Work>
        {isVoiceMissing && (
          <Banner
            kind="warning"
            message="Voice guidance unavailable on this device. Enable Android text-to-speech, then retake the recording."
          />
        )}
      </>
    );
  }
  // An empty progress text also falls back to the general wording, which ?? would not do.
  if (phase === 'uploading') return <Work label={progress || 'Submitting securely…'} />;
  // There is no usable recording. The error below says why.
  if (phase === 'review' && !evidence) {
    return <Button label="Retake" onPress={() => retake(capture)} />;
  }
  // Evidence is sure to exist here, because the case without it has already returned.
  if (phase === 'review') {
    return (
      <>
        <Headline title="Live evidence awaiting submission" icon>
          Retry submission of the recorded video and its automatically selected comparison frame, or
          retake.
        </Headline>
        <ButtonRow>
          <Button kind="quiet" label="Retake" onPress={() => retake(capture)} />
          <Button label="Submit live capture" onPress={() => submit(capture)} />
        </ButtonRow>
      </>
    );
  }
  // The button stays disabled until the store says that the camera is ready, so a recording can't
  // be started from here before that.
  return (
    <>
      <Headline title="One 15-second face recording">
        Listen to the spoken directions: face forward, turn left, turn right, look up and look down.
        HV selects one comparison image automatically.
      </Headline>
      <Button
        label={isCameraReady ? 'Start live capture' : 'Preparing camera…'}
        disabled={!isCameraReady}
        onPress={() => startCapture(capture)}
      />
    </>
  );
}

interface HeadlineProps {
  title: string;
  /**
   * Only a switch: the icon itself is fixed.
   */
  icon?: boolean;
  children: ReactNode;
}

const Headline = ({ title, icon, children }: HeadlineProps) => (
  <View style={styles.headline}>
    {icon && <Icon name="checkmark-circle" color="accent" />}
    <Text variant="strong" style={styles.centred}>
      {title}
    </Text>
    <Text variant="note" color="softText" style={styles.centred}>
      {children}
    </Text>
  </View>
);

interface WorkProps {
  label: string;
  /**
   * Limited to a string because it is drawn inside a Text.
   */
  children?: string;
}

/**
 * On Android the live region makes a screen reader announce a new label, such as the next pose,
 * once it has finished speaking. The line below lies outside the region, so the count of seconds
 * isn't read out as it changes.
 */
const Work = ({ label, children }: WorkProps) => (
  <View style={styles.headline}>
    <Spinner />
    <Text variant="heading" accessibilityLiveRegion="polite" style={styles.centred}>
      {label}
    </Text>
    {children && (
      <Text variant="note" color="softText" style={styles.centred}>
        {children}
      </Text>
    )}
  </View>
);

/**
 * The shared column style is spread first, so the keys after it win where both set the same one.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  screen: { flex: 1 },
  header: {
    ...column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.tiny,
    minHeight: sizes.header,
    paddingHorizontal: spacing.small,
  },
  controls: { ...column, gap: spacing.snug, paddingHorizontal: spacing.gutter },
  headline: { alignItems: 'center', gap: spacing.tiny },
  centred: { textAlign: 'center' },
});

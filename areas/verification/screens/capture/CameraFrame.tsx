/*
 * Shows the camera's live picture in a frame fitted to the measured space, or a request for
 * permission if it is refused. The capture's store picks the camera settings and the camera
 * instance. In return, readiness and failures go back to the capture, together with the number of
 * the camera that reports them.
 */
import { useEffect, useState } from 'react';
import { type LayoutRectangle, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { cameraPermission, VideoCamera } from '@/platform/media/VideoCamera';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { cameraFailed, cameraLevels, cameraReady, type LiveCapture } from '../../capture/capture';

/** Width divided by height. */
const shape = 0.84;
/**
 * Half of this is also the corner radius of the frame, so a change here changes its rounding too.
 */
const widest = 360;

/** The largest frame that fits. */
function frameIn({ width, height }: Pick<LayoutRectangle, 'width' | 'height'>) {
  // An area of 390 by 500 allows 360, 360 and 435 × 0.84 = 365.4, so the frame is 360 wide and
  // about 429 high. At 390 by 400 the height decides: 335 × 0.84 = 281.4 wide and 335 high. Before
  // the first layout the area is 0 by 0, and the floor of 1 prevents a negative size.
  const fitting = Math.max(1, Math.min(widest, width - 30, (height - 65) * shape));
  return { width: fitting, height: fitting / shape };
}

/** The camera's picture with an oval that shows where to place the face. */
export function CameraFrame({ capture }: { capture: LiveCapture }) {
  const colors = useColors();
  // The number is the camera's key, so a new number discards the mounted camera and mounts
  // another. Each callback carries the number it was rendered with, which lets a late report from
  // an earlier camera be told apart.
  const { level, cameraNumber } = useStore(capture.store);
  const [area, setArea] = useState({ width: 0, height: 0 });
  // Stays undefined until the permission is known. Neither the camera nor the question is drawn
  // then, so the question doesn't flash up for someone who has already agreed.
  const [isAllowed, setAllowed] = useState<boolean>();
  useEffect(() => {
    cameraPermission.isGranted().then(setAllowed);
  }, []);
  // A level without an entry gives undefined, and then no camera is mounted.
  const camera = cameraLevels[level];
  return (
    <View style={styles.area} onLayout={({ nativeEvent }) => setArea(nativeEvent.layout)}>
      <View style={[styles.frame, frameIn(area), { backgroundColor: colors.surface }]}>
        {isAllowed && camera && (
          <VideoCamera
            key={cameraNumber}
            {...camera}
            onReady={(recorder) => cameraReady(capture, cameraNumber, recorder)}
            onFailure={(message) => cameraFailed(capture, cameraNumber, message)}
          />
        )}
        {isAllowed === false && (
          <View style={styles.question}>
            <Text style={styles.centred}>Front camera permission required.</Text>
            <Button
              kind="quiet"
              compact
              label="Allow camera"
              onPress={() => cameraPermission.request().then(setAllowed)}
            />
          </View>
        )}
        {isAllowed && <View style={[styles.oval, { borderColor: colors.accent }]} />}
      </View>
      <Text variant="note" color="softText" style={[styles.centred, styles.hint]}>
        Follow the directions naturally while keeping your face visible.
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  area: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.small },
  frame: { overflow: 'hidden', borderRadius: widest / 2 },
  question: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.snug,
    padding: spacing.large,
  },
  oval: {
    position: 'absolute',
    top: '8%',
    bottom: '8%',
    left: '10%',
    right: '10%',
    borderWidth: 2,
    borderRadius: radii.round,
    opacity: 0.7,
    pointerEvents: 'none',
  },
  centred: { textAlign: 'center' },
  hint: { paddingHorizontal: spacing.gutter },
});

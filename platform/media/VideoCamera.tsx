/*
 * Films with the phone's camera through `expo-camera` and handles its permission. Once the camera
 * is ready, `onReady` receives a recorder, whose `record` runs until a limit is reached or `stop`
 * is called.
 */
import { Camera, CameraView } from 'expo-camera';
import { File } from 'expo-file-system';
import { useRef } from 'react';
import { StyleSheet } from 'react-native';

import type { CameraPermission, VideoCameraProps, VideoRecorder } from './VideoCamera.types';

export const cameraPermission: CameraPermission = {
  isGranted: async () => (await Camera.getCameraPermissionsAsync()).granted,
  request: async () => (await Camera.requestCameraPermissionsAsync()).granted,
};

/** The camera's picture. Fills its parent. */
export function VideoCamera({
  quality,
  bitRate,
  side = 'front',
  hasSound = false,
  onReady,
  onFailure,
}: VideoCameraProps) {
  const view = useRef<CameraView>(null);
  // Each render makes a new recorder, but all of them reach the camera through the same ref, so
  // one handed out earlier keeps working.
  const recorder: VideoRecorder = {
    async record(limits) {
      const recorded = await view.current?.recordAsync(limits);
      // Null also covers a view that is no longer mounted. A rejection of `recordAsync` goes on to
      // the caller.
      if (!recorded) return null;
      const { size } = new File(recorded.uri);
      return { uri: recorded.uri, mimeType: 'video/mp4', sizeBytes: size };
    },
    stop: () => view.current?.stopRecording(),
  };
  return (
    <CameraView
      ref={view}
      mute={!hasSound}
      autofocus="on"
      facing={side}
      mode="video"
      responsiveOrientationWhenOrientationLocked
      videoQuality={quality}
      videoBitrate={bitRate}
      onCameraReady={() => onReady(recorder)}
      onMountError={({ message }) => onFailure(message)}
      style={StyleSheet.absoluteFill}
    />
  );
}

/*
 * Films in a browser: `getUserMedia` opens the camera, the video element shows its stream, and a
 * `MediaRecorder` records the same stream. The component owns the stream and closes it when it
 * unmounts or a setting changes. `onReady` then gets a recorder for each newly opened stream.
 */
import { useEffect, useEffectEvent, useRef } from 'react';

import type { CameraPermission, VideoCameraProps, VideoRecorder } from './VideoCamera.types';

const openCamera = (side: 'front' | 'back' = 'front', height?: number, audio = false) =>
  navigator.mediaDevices.getUserMedia({
    video: { facingMode: side === 'front' ? 'user' : 'environment', height },
    audio,
  });

const close = (stream: MediaStream) => {
  for (const track of stream.getTracks()) track.stop();
};

export const cameraPermission: CameraPermission = {
  async isGranted() {
    // Some browsers don't have this permission: they ask when the camera opens.
    const name = 'camera' as PermissionName;
    const permission = await navigator.permissions.query({ name }).catch(() => null);
    // False also means that the person hasn't been asked yet.
    return permission?.state === 'granted';
  },
  async request() {
    try {
      // The camera is opened only to make the browser ask, and closed at once so that it doesn't
      // stay on.
      close(await openCamera());
      return true;
    } catch {
      return false;
    }
  },
};

/** Firefox supports only the second one. */
const formats = ['video/mp4', 'video/webm'];

function recorderOf(stream: MediaStream, bitRate: number): VideoRecorder {
  const mimeType = formats.find((format) => MediaRecorder.isTypeSupported(format));
  // Shared by `record` and `stop`, and replaced at each new recording.
  let recorder: MediaRecorder | undefined;
  return {
    record: ({ maxDuration }) =>
      new Promise((resolve, reject) => {
        recorder = new MediaRecorder(stream, { mimeType, videoBitsPerSecond: bitRate });
        const parts: Blob[] = [];
        recorder.ondataavailable = ({ data }) => parts.push(data);
        recorder.onerror = () => reject(new Error('The camera stopped.'));
        // The limit is in seconds and the timer in milliseconds: 15 becomes 15,000.
        const timer = setTimeout(() => recorder?.stop(), maxDuration * 1000);
        // Also runs when another app takes the camera.
        recorder.onstop = () => {
          // After an early stop, a timer left running would end the next recording, as it stops
          // whatever `recorder` holds by then.
          clearTimeout(timer);
          const video = new Blob(parts, { type: mimeType });
          const isEmpty = video.size === 0;
          resolve(
            isEmpty
              ? null
              : { uri: URL.createObjectURL(video), mimeType: video.type, sizeBytes: video.size },
          );
        };
        // Started without an interval, it hands over its data when it stops, before `onstop` puts
        // the parts together.
        recorder.start();
      }),
    stop() {
      // Does nothing before the first recording or after one has ended by itself.
      if (recorder?.state === 'recording') recorder.stop();
    },
  };
}

/** The camera's picture. Fills its parent. */
export function VideoCamera({
  quality,
  bitRate,
  side = 'front',
  hasSound = false,
  onReady,
  onFailure,
}: VideoCameraProps) {
  const view = useRef<HTMLVideoElement>(null);
  // New callbacks from the parent are used without running the effect again, which would reopen
  // the camera.
  const tellReady = useEffectEvent(onReady);
  const tellFailure = useEffectEvent(onFailure);

  useEffect(() => {
    let stream: MediaStream | undefined;
    let isOpen = true;
    // '720p' becomes a height of 720, which the browser takes as a wish and not as a condition.
    openCamera(side, Number.parseInt(quality, 10), hasSound).then(
      (opened) => {
        // The camera may open only after the cleanup has run. Nobody else would close this stream
        // then.
        if (!isOpen) return close(opened);
        stream = opened;
        if (view.current) view.current.srcObject = opened;
        opened
          .getVideoTracks()[0]
          ?.addEventListener('ended', () => tellFailure('The camera was taken away.'));
        tellReady(recorderOf(opened, bitRate));
      },
      (error: Error) => {
        if (isOpen) tellFailure(error.message);
      },
    );
    return () => {
      isOpen = false;
      if (stream) close(stream);
    };
  }, [quality, bitRate, side, hasSound]);

  return (
    <video
      ref={view}
      autoPlay
      muted
      playsInline
      style={{
        width: '100%',
        height: '100%',
        objectFit: 'cover',
        // Mirrored, as people expect to see themselves.
        transform: side === 'front' ? 'scaleX(-1)' : undefined,
      }}
    />
  );
}

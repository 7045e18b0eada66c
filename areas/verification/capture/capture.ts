import { createStore, type StoreApi } from 'zustand/vanilla';

import { keepAwake } from '@/platform/app/keepAwake';
import type { VideoCameraProps, VideoRecorder } from '@/platform/media/VideoCamera.types';
import { files } from '@/platform/storage/files';
import { createTasks, type Tasks } from '@/store/tasks';
import type { EvidenceFile } from '../documents/secureUpload';

export interface LiveEvidence {
  video: EvidenceFile;
  /** A clear image of the face, taken from the video. */
  frame: EvidenceFile;
}

export interface CaptureCallbacks {
  /** Hide the capture: it was closed, or everything is submitted. */
  onClose: () => void;
  /** The recording was discarded, and what was uploaded of it doesn't count. */
  onRetake: () => void;
  /**
   * Submits the recording. After an error, it may be called again with the same files. The signal is
   * aborted if the person closes the capture, or is asked whether to.
   */
  onCapture: (
    evidence: LiveEvidence,
    report: (progress: string) => void,
    signal: AbortSignal,
  ) => Promise<void>;
}

interface CaptureState {
  phase: 'preparing' | 'recording' | 'uploading' | 'review';
  isCameraReady: boolean;
  /** An index of `cameraLevels`. */
  level: number;
  /** Increased to open a new camera view. */
  cameraNumber: number;
  /** An index of `poses`. */
  pose: number;
  seconds: number;
  isVoiceMissing: boolean;
  /** A complete recording that isn't submitted yet. */
  evidence: LiveEvidence | null;
  error: string;
  /** The current step of the upload. */
  progress: string;
}

/** Tried in this order, as not every camera supports the first. */
export const cameraLevels: readonly Pick<VideoCameraProps, 'quality' | 'bitRate'>[] = [
  { quality: '1080p', bitRate: 8_000_000 },
  { quality: '720p', bitRate: 5_000_000 },
  { quality: '480p', bitRate: 2_500_000 },
];

/** Records the person's face and submits the video. */
export interface LiveCapture extends CaptureCallbacks {
  store: StoreApi<CaptureState>;
  recorder: VideoRecorder | null;
  /** Recording and submitting. */
  tasks: Tasks;
  /** Ends silently what is filmed or uploaded, while the person is asked or has left. */
  running: AbortController;
  isClosed: boolean;
}

const awakeTag = 'human-verification-capture';

export function createCapture(callbacks: CaptureCallbacks): LiveCapture {
  return {
    ...callbacks,
    store: createStore<CaptureState>(() => ({
      phase: 'preparing',
      isCameraReady: false,
      level: 0,
      cameraNumber: 0,
      pose: 0,
      seconds: 0,
      isVoiceMissing: false,
      evidence: null,
      error: '',
      progress: '',
    })),
    recorder: null,
    tasks: createTasks(),
    running: new AbortController(),
    isClosed: false,
  };
}

export function forgetEvidence({ store }: LiveCapture): void {
  const { evidence } = store.getState();
  store.setState({ evidence: null });
  for (const file of [evidence?.video, evidence?.frame]) if (file) files.remove(file.uri);
}

/** Call it when the capture is shown, and the returned function when it is hidden. */
export function showCapture(capture: LiveCapture): () => void {
  // Browsers refuse this if the battery is low.
  const held = keepAwake.hold(awakeTag).catch(() => {});
  return () => {
    held.then(() => keepAwake.release(awakeTag)).catch(() => {});
    closeCapture(capture);
  };
}

/** Stops running work and deletes the files. */
export function closeCapture(capture: LiveCapture): void {
  capture.isClosed = true;
  capture.running.abort();
  forgetEvidence(capture);
}

export function cameraReady(capture: LiveCapture, number: number, recorder: VideoRecorder): void {
  if (capture.store.getState().cameraNumber !== number) return;
  capture.recorder = recorder;
  capture.store.setState({ isCameraReady: true });
}

/** Tries a lower quality before it shows the error. */
export function cameraFailed(capture: LiveCapture, number: number, error: string): void {
  const { phase, level, cameraNumber } = capture.store.getState();
  // Ignore errors of views that were replaced.
  if (cameraNumber !== number) return;
  if (phase !== 'preparing' || level === cameraLevels.length - 1) {
    capture.store.setState({ isCameraReady: false, error });
  } else {
    capture.store.setState({ level: level + 1 });
    openNewCamera(capture);
  }
}

export function openNewCamera(capture: LiveCapture): void {
  capture.recorder = null;
  capture.store.setState(({ cameraNumber }) => ({
    phase: 'preparing',
    isCameraReady: false,
    cameraNumber: cameraNumber + 1,
    error: '',
    progress: '',
  }));
}

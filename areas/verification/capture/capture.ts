import { createStore, type StoreApi } from 'zustand/vanilla';

import { keepAwake } from '@/platform/app/keepAwake';
import type { FaceCameraProps, FaceRecorder } from '@/platform/faceCapture/FaceCamera.types';
import { files } from '@/platform/storage/files';
import type { EvidenceFile } from '../documents/secureUpload';

export interface LiveEvidence {
  video: EvidenceFile;
  /** One clear face from the video. */
  frame: EvidenceFile;
}

export interface CaptureCallbacks {
  /** The person has left, or everything is submitted. */
  onClose: () => void;
  /** The recording doesn't count any more. */
  onRetake: () => void;
  /**
   * Submits the recording. It may be asked again with the same one, after a failure. The signal is
   * raised when the person leaves.
   */
  onCapture: (
    evidence: LiveEvidence,
    report: (progress: string) => void,
    signal: AbortSignal,
  ) => Promise<void>;
}

export interface CaptureState {
  phase: 'preparing' | 'recording' | 'uploading' | 'review';
  isCameraReady: boolean;
  /** In `cameraLevels`. */
  level: number;
  /** Another number is another camera view. */
  cameraNumber: number;
  /** In `poses`. */
  pose: number;
  seconds: number;
  isVoiceMissing: boolean;
  /** A whole recording that waits to be submitted. Its files are the only copy. */
  evidence: LiveEvidence | null;
  error: string;
  /** What the upload is at. */
  progress: string;
}

/** Tried from the top: not every camera can do the first. */
export const cameraLevels: readonly Pick<FaceCameraProps, 'quality' | 'bitRate'>[] = [
  { quality: '1080p', bitRate: 8_000_000 },
  { quality: '720p', bitRate: 5_000_000 },
  { quality: '480p', bitRate: 2_500_000 },
];

/** The recording of one's own face, from the first look into the camera to the server's receipt. */
export interface LiveCapture extends CaptureCallbacks {
  store: StoreApi<CaptureState>;
  recorder: FaceRecorder | null;
  /** Something is recorded or submitted: nothing else may begin. */
  isWorking: boolean;
  /** Raised when the person leaves. Whatever is still under way ends without a word. */
  left: AbortController;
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
    isWorking: false,
    left: new AbortController(),
  };
}

export function forgetEvidence({ store }: LiveCapture): void {
  const { evidence } = store.getState();
  store.setState({ evidence: null });
  for (const file of [evidence?.video, evidence?.frame]) if (file) files.remove(file.uri);
}

/** Call it when the capture shows; what it returns, when it no longer does. */
export function showCapture(capture: LiveCapture): () => void {
  // A browser refuses it when the battery is weak.
  const held = keepAwake.hold(awakeTag).catch(() => {});
  return () => {
    held.then(() => keepAwake.release(awakeTag)).catch(() => {});
    closeCapture(capture);
  };
}

/** Ends all that goes on, and leaves nothing behind. */
export function closeCapture(capture: LiveCapture): void {
  capture.left.abort();
  forgetEvidence(capture);
}

export function cameraReady(capture: LiveCapture, number: number, recorder: FaceRecorder): void {
  if (capture.store.getState().cameraNumber !== number) return;
  capture.recorder = recorder;
  capture.store.setState({ isCameraReady: true });
}

/** Tries a lesser quality before it troubles the person. */
export function cameraFailed(capture: LiveCapture, number: number, error: string): void {
  const { phase, level, cameraNumber } = capture.store.getState();
  // A view that has been replaced may still complain.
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

import type { EvidenceType } from '@/contract/verification/records';
import type { LiveEvidence } from '../capture/capture';
import { registerHumanVerificationLiveCapture } from '../requests/evidence';
import { type Documents, describeDocuments } from './documents';
import { type EvidenceFile, secureUpload } from './secureUpload';

/** Call it for each new recording, so that it isn't mixed with uploads of an older one. */
export function beginCapture(documents: Documents): void {
  documents.capture = {};
}

export function discardCapture(documents: Documents): void {
  beginCapture(documents);
  documents.store.setState({ live: null });
}

/**
 * Uploads a recording and the image from it, and registers both with the case. If it failed, the next
 * call continues with the first step that isn't done.
 */
export async function submitCapture(
  documents: Documents,
  { video, frame }: LiveEvidence,
  showProgress: (text: string) => void,
  signal: AbortSignal,
): Promise<void> {
  const { store, capture } = documents;
  const { progress } = store.getState();
  if (!progress || !describeDocuments(store.getState()).open.face) {
    throw new Error('This Human Verification case is not open for new live evidence.');
  }
  const upload = async (type: EvidenceType, file: EvidenceFile) => {
    const id = await secureUpload(progress.case.id, type, file, signal);
    if (signal.aborted) throw new Error('The capture was closed.');
    return id;
  };
  if (!capture.videoId) {
    showProgress('Uploading private live capture (1 of 3)…');
    capture.videoId = await upload('face-live', video);
  }
  if (!capture.frameId) {
    showProgress('Uploading the image selected from live video (2 of 3)…');
    capture.frameId = await upload('face-fallback', frame);
  }
  const { videoId, frameId } = capture;
  store.setState({ live: { videoId, frameId, isRegistered: false } });
  showProgress('Registering both evidence items with Human Verification (3 of 3)…');
  await registerLive(
    documents,
    'The server did not confirm live capture registration. Retain the recording and retry.',
  );
  showProgress('Live capture registered for private review.');
}

/** Does nothing if the recording is already registered, or if there is none. */
export async function registerLive({ store }: Documents, unconfirmed: string): Promise<void> {
  const { live, progress } = store.getState();
  if (!live || live.isRegistered || !progress) return;
  const { videoId, frameId } = live;
  const { id } = progress.case;
  const reply = await registerHumanVerificationLiveCapture(id, videoId, frameId);
  if (reply.liveCaptureLinked !== true) throw new Error(unconfirmed);
  store.setState((state) => ({
    live: { ...live, isRegistered: true },
    progress: state.progress && {
      ...state.progress,
      face: { method: 'guided_live_capture' },
    },
  }));
}

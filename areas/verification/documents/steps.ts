import type { EvidenceType } from '@/contract/verification/records';
import { pickDocument } from '@/platform/media/documentPicker';
import { files } from '@/platform/storage/files';
import type { LiveEvidence } from '../capture/capture';
import { saveHumanVerificationNIN } from '../requests/cases';
import {
  registerHumanVerificationDocument,
  registerHumanVerificationLiveCapture,
} from '../requests/evidence';
import { type Documents, describeDocuments, whileRunning } from './documents';
import { type EvidenceFile, evidenceMimeTypes, secureUpload } from './secureUpload';

/** Resolves to whether the number is saved. */
export async function saveNin(documents: Documents, nin: string): Promise<boolean> {
  const { store } = documents;
  const { progress } = store.getState();
  if (!progress || !describeDocuments(store.getState()).open.nin) return false;
  let isSaved = false;
  await whileRunning(documents, 'nin', 'Unable to save NIN securely.', async () => {
    const reply = await saveHumanVerificationNIN(progress.case.id, nin);
    store.setState((state) => ({
      progress: state.progress && { ...state.progress, nin: reply.nin },
    }));
    isSaved = true;
  });
  return isSaved;
}

const isEvidenceType = (type: string) => evidenceMimeTypes.some((known) => known === type);

export const chooseDocument = (documents: Documents, side: 'front' | 'back'): Promise<void> =>
  whileRunning(documents, side, 'Unable to upload document.', async () => {
    const { store } = documents;
    const { progress } = store.getState();
    if (!progress) throw new Error('Start Human Verification first.');
    const file = await pickDocument(evidenceMimeTypes);
    if (!file) return;
    try {
      if (!isEvidenceType(file.mimeType)) throw new Error('Unsupported evidence file type.');
      const type = `government-document-${side}` as const;
      const id = await secureUpload(progress.case.id, type, file);
      store.setState(({ uploadIds }) => ({ uploadIds: { ...uploadIds, [side]: id } }));
    } finally {
      // The picker made a copy. Nobody else should find it on this phone.
      files.remove(file.uri);
    }
  });

/** A new recording begins: what was uploaded of another one doesn't belong to it. */
export function beginCapture(documents: Documents): void {
  documents.capture = {};
}

/** The person throws a recording away, registered or not. */
export function discardCapture(documents: Documents): void {
  beginCapture(documents);
  documents.store.setState({ live: null });
}

/**
 * Uploads a recording with its image, and registers both. After a failure the next call goes on with
 * the first step that isn't done. `report` tells the person where it is.
 */
export async function submitCapture(
  documents: Documents,
  { video, frame }: LiveEvidence,
  report: (text: string) => void,
  signal: AbortSignal,
): Promise<void> {
  const { store, capture } = documents;
  const { progress } = store.getState();
  if (!progress || !describeDocuments(store.getState()).open.face) {
    throw new Error('This Human Verification case is not open for new live evidence.');
  }
  const upload = async (type: EvidenceType, file: EvidenceFile) => {
    const id = await secureUpload(progress.case.id, type, file, signal);
    if (signal.aborted) throw new Error('The capture was left.');
    return id;
  };
  if (!capture.videoId) {
    report('Uploading private live capture (1 of 3)…');
    capture.videoId = await upload('face-live', video);
  }
  if (!capture.frameId) {
    report('Uploading the image selected from live video (2 of 3)…');
    capture.frameId = await upload('face-fallback', frame);
  }
  const { videoId, frameId } = capture;
  store.setState({ live: { videoId, frameId, isRegistered: false } });
  report('Registering both evidence items with Human Verification (3 of 3)…');
  await registerLive(
    documents,
    'The server did not confirm live capture registration. Retain the recording and retry.',
  );
  report('Live capture registered for private review.');
}

/** Names the recording and its image in the case, unless that is done. */
async function registerLive({ store }: Documents, unconfirmed: string): Promise<void> {
  const { live, progress } = store.getState();
  if (!live || live.isRegistered || !progress) return;
  const { videoId, frameId } = live;
  const { id } = progress.case;
  const reply = await registerHumanVerificationLiveCapture(id, videoId, frameId);
  if (reply.liveCaptureLinked !== true) throw new Error(unconfirmed);
  const face = { method: 'guided_live_capture' };
  store.setState({ live: { ...live, isRegistered: true }, progress: { ...progress, face } });
}

/** Adds what is new to the case. Resolves to whether the person may go on. */
export async function register(documents: Documents): Promise<boolean> {
  const { store } = documents;
  const { progress, uploadIds } = store.getState();
  if (!progress || !describeDocuments(store.getState()).isComplete) {
    store.setState({
      error:
        'Save your reopened evidence. When face capture is requested, a new live recording is required.',
    });
    return false;
  }
  let isDone = false;
  await whileRunning(documents, 'register', 'Unable to register evidence.', async () => {
    const { front, back } = uploadIds;
    if (front) {
      await registerHumanVerificationDocument(progress.case.id, {
        documentType: 'national_identity_card',
        issuingCountryCode: 'NG',
        frontUploadId: front,
        ...(back && { backUploadId: back }),
      });
    }
    await registerLive(
      documents,
      'Live recording was not registered for Human Verification review.',
    );
    isDone = true;
  });
  return isDone;
}

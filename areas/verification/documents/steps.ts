/*
 * Carries out the document steps of a case: saving the NIN, uploading the two sides of an identity
 * card, and registering a live recording. Each step reads the loaded case from the store, runs its
 * requests through runStep with a text for failures, and writes the result back once the server
 * has replied. The front has to come before the back, since a back can't be registered alone.
 */
import { pickDocument } from '@/platform/media/documentPicker';
import { files } from '@/platform/storage/files';
import { saveHumanVerificationNIN } from '../requests/cases';
import { registerHumanVerificationDocument } from '../requests/evidence';
import { type Documents, describeDocuments, runStep } from './documents';
import { registerLive } from './liveEvidence';
import { evidenceMimeTypes, secureUpload } from './secureUpload';

/** Returns whether the number was saved. */
export async function saveNin(documents: Documents, nin: string): Promise<boolean> {
  const { store } = documents;
  const { progress } = store.getState();
  if (!progress || !describeDocuments(store.getState()).open.nin) return false;
  return runStep(documents, 'nin', 'Unable to save NIN securely.', async () => {
    const reply = await saveHumanVerificationNIN(progress.case.id, nin);
    // Takes the progress as it is now, not as it was before the request, so that changes made
    // meanwhile survive.
    store.setState((state) => ({
      progress: state.progress && { ...state.progress, nin: reply.nin },
    }));
  });
}

const isEvidenceType = (type: string) => evidenceMimeTypes.some((known) => known === type);

/** Adds the uploaded side to the case, with the other side of the same document. */
const registerSide = (documents: Documents, caseId: string, side: Side, id: string) =>
  documents.enqueue('', async () => {
    const { store } = documents;
    // Read inside the queued job, so that a side registered during this upload is included. With
    // front "a" stored and back "b" arriving, both are sent.
    const uploadIds = { ...store.getState().uploadIds, [side]: id };
    const { front, back } = uploadIds;
    if (!front) throw new Error(frontFirst);
    await registerHumanVerificationDocument(caseId, {
      documentType: 'national_identity_card',
      issuingCountryCode: 'NG',
      frontUploadId: front,
      ...(back && { backUploadId: back }),
    });
    const document = { document_type: 'national_identity_card', issuing_country_code: 'NG' };
    // The id is kept only after the registration succeeded. Otherwise a front that never reached
    // the case would let the back through.
    store.setState(({ progress }) => ({
      uploadIds,
      progress: progress && { ...progress, document },
    }));
  });

type Side = 'front' | 'back';

const frontFirst = 'Upload the front first. Both sides are saved together.';

/** Also adds it to the case: what shows as saved has arrived there. */
export const chooseDocument = (documents: Documents, side: Side): Promise<boolean> =>
  runStep(documents, side, 'Unable to upload document.', async () => {
    const { store } = documents;
    const { progress, uploadIds } = store.getState();
    if (!progress) throw new Error('Start Human Verification first.');
    // Checked before the picker opens, which spares the person an upload that registerSide would
    // refuse.
    if (side === 'back' && !uploadIds.front) throw new Error(frontFirst);
    const file = await pickDocument(evidenceMimeTypes);
    if (!file) return;
    try {
      // Inside the try, so that the copy of a refused file is removed as well.
      if (!isEvidenceType(file.mimeType)) throw new Error('Unsupported evidence file type.');
      const type = `government-document-${side}` as const;
      const id = await secureUpload(progress.case.id, type, file);
      await registerSide(documents, progress.case.id, side, id);
    } finally {
      // The picker's temporary copy of an identity document must not stay on the phone.
      files.remove(file.uri);
    }
  });

/** Adds a recording that isn't registered yet to the case. Returns whether the person may continue. */
export async function register(documents: Documents): Promise<boolean> {
  const { store } = documents;
  const { progress } = store.getState();
  if (!progress || !describeDocuments(store.getState()).isComplete) {
    documents.tasks.tell(
      'Save your reopened evidence. When face capture is requested, a new live recording is required.',
    );
    return false;
  }
  // Sends nothing if there is no recording or if it is already registered, so a repeated call
  // doesn't register it twice.
  return runStep(documents, 'register', 'Unable to register evidence.', () =>
    registerLive(documents, 'Live recording was not registered for Human Verification review.'),
  );
}

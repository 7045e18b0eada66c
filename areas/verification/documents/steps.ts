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
    store.setState((state) => ({
      progress: state.progress && { ...state.progress, nin: reply.nin },
    }));
  });
}

const isEvidenceType = (type: string) => evidenceMimeTypes.some((known) => known === type);

export const chooseDocument = (documents: Documents, side: 'front' | 'back'): Promise<boolean> =>
  runStep(documents, side, 'Unable to upload document.', async () => {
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
      // The picker's temporary copy of an identity document must not stay on the phone.
      files.remove(file.uri);
    }
  });

/** Adds the new evidence to the case. Returns whether the person may continue. */
export async function register(documents: Documents): Promise<boolean> {
  const { store } = documents;
  const { progress, uploadIds } = store.getState();
  if (!progress || !describeDocuments(store.getState()).isComplete) {
    documents.tasks.tell(
      'Save your reopened evidence. When face capture is requested, a new live recording is required.',
    );
    return false;
  }
  return runStep(documents, 'register', 'Unable to register evidence.', async () => {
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
  });
}

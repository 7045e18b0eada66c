/*
 * Checks what the documents page lets the person do, and how a recording is uploaded in parts. The
 * first tests vary one complete case and compare the derived description, without any requests.
 * The last one replaces `fetch`, makes chosen requests fail, and sends the same recording until it
 * is registered.
 */
import type { HumanVerificationProgress } from '@/contract/verification/records';
import { files } from '@/platform/storage/files';
import { reloadAppStore, useAppStore } from '@/store/appStore';
import { createDocuments, describeDocuments } from './documents';
import { beginCapture, submitCapture } from './liveEvidence';

const card = { document_type: 'national_identity_card', issuing_country_code: 'NG' };

/**
 * Has everything that is needed to go on, so a row below changes just what it is about.
 */
const filled: HumanVerificationProgress = {
  case: { id: 'case-1', case_number: 'HV-1', status: 'draft' },
  locked: false,
  claims: { nationality_code: 'NG' },
  acceptedConsents: [],
  nin: { masked: '1', status: '' },
  document: card,
  face: { method: 'guided_live_capture' },
  locations: [],
};

/**
 * Starts from an empty store, without new uploads or a new recording, so the result depends on the
 * given case and the busy steps alone.
 */
const describe = (progress: Partial<HumanVerificationProgress>, busy: string[] = []) =>
  describeDocuments(
    { ...createDocuments().store.getState(), progress: { ...filled, ...progress } },
    busy,
  );

const only = (section: 'face_capture' | 'identity_document' | 'residence') => ({
  correction: { reason: '', sections: [section], waiting: [section] },
});

const passport = { document_type: 'passport', issuing_country_code: 'NG' };

test.each([
  ['a complete case', {}, { open: { nin: true, document: true, face: true }, canGoOn: true }],
  ['a case under review', { locked: true }, { open: { nin: false, face: false }, canGoOn: false }],
  [
    'a face that was sent back',
    only('face_capture'),
    { open: { nin: false, document: false, face: true }, isFaceDone: false, canGoOn: false },
  ],
  [
    'a passport in place of the card, whatever was sent back',
    { document: passport, ...only('residence') },
    { open: { nin: true, document: true, face: false }, canGoOn: false },
  ],
  [
    'a number that is still missing',
    { nin: undefined, ...only('residence') },
    { open: { nin: true, document: false }, canGoOn: false },
  ],
])('%s opens what the person has to do', (_case, progress, shown) => {
  // Compares just the fields a row names, so parts it leaves out may be open or closed.
  expect(describe(progress)).toMatchObject(shown);
});

test('nobody goes on while something is on its way', () => {
  expect(describe({}, ['back']).canGoOn).toBe(false);
});

test('a recording and its image count only together, and none goes up twice', async () => {
  await reloadAppStore();
  useAppStore.getState().setUser({ uid: 'amara', ovUserId: 'amara', apiSessionToken: 'token' });
  await files.write('video', new Uint8Array(9), 'video/mp4');
  await files.write('frame', new Uint8Array(9), 'image/jpeg');
  const evidence = {
    video: { uri: 'video', mimeType: 'video/mp4' },
    frame: { uri: 'frame', mimeType: 'image/jpeg' },
  };
  let broken = '';
  const asked: string[] = [];
  globalThis.fetch = async (url, options) => {
    // A body that isn't text counts as the file's bytes, and a text body without an evidence type
    // as the final check.
    const { evidenceType = 'face-check' } = JSON.parse(
      typeof options?.body === 'string' ? options.body : '{"evidenceType":"bytes"}',
    );
    // Thrown before the request is noted, so `asked` lists only requests that got an answer.
    if (evidenceType === broken) throw new TypeError('Failed to fetch');
    asked.push(evidenceType);
    const upload = { id: evidenceType };
    return new Response(JSON.stringify({ ok: true, upload, liveCaptureLinked: true }));
  };
  const documents = createDocuments();
  // Without an earlier face in the case, only the new recording can make the face count as done.
  documents.store.setState({ progress: { ...filled, face: undefined } });
  beginCapture(documents);
  const send = () => submitCapture(documents, evidence, () => {}, new AbortController().signal);
  // The loop sets the outer `broken`. The first try gets the video up and fails at the image; the
  // second sends just the image and fails at the check.
  for (broken of ['face-fallback', 'face-check']) await expect(send()).rejects.toThrow();
  // Both files are up by now, but without the check they don't count yet.
  expect(describeDocuments(documents.store.getState()).isFaceDone).toBe(false);
  broken = '';
  await send();
  expect(describeDocuments(documents.store.getState()).isFaceDone).toBe(true);
  // Three tries, yet each file went up once: the last try had only the check left to do.
  expect(asked).toEqual(['face-live', 'bytes', 'face-fallback', 'bytes', 'face-check']);
});

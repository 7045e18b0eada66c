/*
 * Runs the app's verification requests against a test server and checks its answers, refusals,
 * pushes and stored files. `openPhone` bundles the requests for one person with helpers that make
 * several of them in a row, and `fillCase` uses these to complete a case. The tests act as the
 * person through a phone and as the office through `runDevAction`. The case lives on the server,
 * so the steps of a test build on each other and can't be reordered freely.
 */
import { withClient } from '@/backend/hosted/databases';
import { createPhone } from '@/backend/testing/phone';
import { type Person, pushesTo, runDevAction, signUpPerson } from '@/backend/testing/server';
import { untilSo } from '@/backend/testing/waiting';
import { notices } from '@/contract/verification/notices';
import type { EvidenceType, LocationType } from '@/contract/verification/records';

/**
 * These are saved without trouble in `fillCase`. Where a test sends them again and expects a
 * refusal, the cause is therefore the state of the case and not the input.
 */
const claims = {
  legalGivenNames: 'Amara',
  legalSurname: 'Nwosu',
  otherNames: '',
  dateOfBirth: '1991-03-07',
  nationalityCode: 'NG',
  countryOfResidenceCode: 'NG',
  sexAsRecordedOnDocument: 'Female',
};

/**
 * The first test searches the progress for 'Allen' to show that the street isn't sent back, so
 * that word has to stay in the address.
 */
const home = {
  address: '12 Allen Avenue',
  countryCode: 'NG',
  region: 'Lagos',
  city: 'Ikeja',
  postalCode: '',
};

/**
 * Repeated for all three samples of a proof, so that no test depends on a real position.
 */
const reading = {
  latitude: 6.6018,
  longitude: 3.3515,
  accuracy: 8,
  capturedAt: '2026-01-05T09:00:00.000Z',
  mocked: false,
};

/** What the app asks the server, as one phone does it. */
async function openPhone(person: Person) {
  // The modules are required inside the callback, so they load when it is called and not at the
  // top of the test file. The types come from `typeof import`, which loads nothing at run time.
  const { requests, access, digest } = await createPhone(person, () => ({
    requests: {
      ...(require('./requests/cases') as typeof import('./requests/cases')),
      ...(require('./requests/evidence') as typeof import('./requests/evidence')),
      ...(require('./requests/notices') as typeof import('./requests/notices')),
    },
    access: require('./access') as typeof import('./access'),
    digest: require('@noble/hashes/sha2.js') as typeof import('@noble/hashes/sha2.js'),
  }));
  // Opening a phone already starts or resumes a case, so the helpers below can be tied to its id.
  const { case: personal } = await requests.startOrResumeHumanVerification();
  const { id } = personal;

  // Announces the type, size and hash first, then sends the content under the id it was given, and
  // returns that id for registering. `sent` replaces the content but not the announced size and
  // hash, which is how a test imitates a broken transfer.
  async function upload(evidenceType: EvidenceType, mimeType: string, sent?: string) {
    // Depends on nothing but the type and the person, so a second upload of the same type has
    // identical bytes. The check of a repeated upload relies on this.
    const bytes = Buffer.from(`${evidenceType} of ${person.id}`);
    const sha256 = Buffer.from(digest.sha256(bytes)).toString('hex');
    const request = { evidenceType, mimeType, sizeBytes: bytes.length, sha256 };
    const { upload: authorised } = await requests.authorizeHumanVerificationUpload(id, request);
    const content = sent === undefined ? bytes : Buffer.from(sent);
    await requests.uploadHumanVerificationEvidence(authorised.id, content, mimeType);
    return authorised.id;
  }

  // Asks for a challenge and answers it with its id and nonce. The evidence is returned so that a
  // test can send the very same answer a second time.
  async function proveLocation(type: LocationType) {
    const { challenge } = await requests.createHumanVerificationLocationChallenge(id, type);
    const evidence = {
      challengeId: challenge.id,
      nonce: challenge.nonce,
      deviceIntegrityStatus: 'unknown' as const,
      samples: [reading, reading, reading],
    };
    await requests.submitHumanVerificationLocationEvidence(id, evidence);
    return evidence;
  }

  return {
    ...requests,
    ...access,
    id,
    upload,
    proveLocation,
    // Asks the server afresh on each call, so a check sees the effect of the step before it.
    progress: async () => (await requests.getHumanVerificationProgress(id)).progress,
    async agree() {
      for (const notice of notices) {
        await requests.acceptHumanVerificationConsent(id, requests.consentTo(notice));
      }
    },
    // The video and the still frame are both uploaded before they are registered together, since
    // the registration refers to their ids.
    async filmFace() {
      const video = await upload('face-live', 'video/mp4');
      const frame = await upload('face-fallback', 'image/jpeg');
      await requests.registerHumanVerificationLiveCapture(id, video, frame);
    },
    // Uploads a front unless it is given one. A back is never uploaded here: without `sides.back`
    // the request simply names none.
    async registerDocument(sides: { front?: string; back?: string } = {}) {
      await requests.registerHumanVerificationDocument(id, {
        documentType: 'national_identity_card',
        issuingCountryCode: 'NG',
        frontUploadId: sides.front ?? (await upload('government-document-front', 'image/jpeg')),
        backUploadId: sides.back,
      });
    },
  };
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

/**
 * The consent has to come first, as the server refuses claims and uploads without it, and the
 * residence is claimed before it is proven. The case is complete afterwards but not submitted.
 */
async function fillCase(phone: Phone) {
  const { id } = phone;
  await phone.agree();
  await phone.saveHumanVerificationClaims(id, claims);
  await phone.saveHumanVerificationNIN(id, '12345678901');
  await phone.registerDocument();
  await phone.filmFace();
  await phone.saveHumanVerificationLocationClaim(id, 'residence', home);
  await phone.proveLocation('residence');
  // An empty place goes with 'not_employed'. No workplace GPS is needed for it, as the submission
  // after `fillCase` succeeds without any.
  const nowhere = { countryCode: '', region: '', city: '', workplaceType: 'not_employed' as const };
  await phone.saveHumanVerificationLocationClaim(id, 'workplace', nowhere);
}

/**
 * Finds the stored evidence of a person by the folder named after their id. The query selects no
 * columns, because the tests just count the rows.
 */
const filesOf = ({ id }: Person) =>
  withClient(process.env.TEST_SERVER_DATABASE ?? '', async (client) => {
    const sql = `select from storage.objects where bucket_id = 'ov-hv-evidence' and name like $1`;
    return (await client.query(sql, [`${id}/%`])).rows;
  });

const closed = 'This case is closed to changes.';

test('a case is filled, reviewed, corrected and decided, and opens what needs an identity', async () => {
  const amara = await signUpPerson('Amara Nwosu');
  const phone = await openPhone(amara);
  const { id } = phone;
  const chidi = await signUpPerson('Chidi Eze');
  // Returns the error message or the action as plain text, so that a refusal and a success can be
  // checked in the same way.
  const askChidi = async () => {
    const asked = { p_from_user_id: amara.id, p_to_user_id: chidi.id };
    const { data, error } = await amara.client.rpc('orvanta_send_contact_request', asked);
    return error?.message ?? data.action;
  };
  // The checks that follow need a person without verification, whose case is still a draft and
  // gives no access.
  await runDevAction('people/unverify', amara.id);
  expect(await phone.getHumanVerificationAccess()).toMatchObject({
    allowed: false,
    submitted: false,
    case: { id, status: 'draft' },
  });
  // An untouched case is refused with the full list of what is missing, so this has to come before
  // `fillCase`.
  await expect(phone.submitHumanVerificationCase(id)).rejects.toThrow(
    'Verification is incomplete. Missing: identity details, identity document, live face capture, residence, workplace.',
  );
  await fillCase(phone);
  const { nin, locations } = await phone.progress();
  // The number saved was 12345678901: its last four digits are shown and the other seven become
  // dots.
  expect(nin).toEqual({ masked: '•••••••8901', status: 'not verified' });
  expect(JSON.stringify(locations)).not.toContain('Allen');
  await phone.submitHumanVerificationCase(id);
  // The same claims were accepted before the submission, so it is the submission that closes the
  // case.
  await expect(phone.saveHumanVerificationClaims(id, claims)).rejects.toThrow(closed);

  await runDevAction('verification/grant', amara.id, '3');
  // Access can be open before the verification is complete: `allowed` is true here while
  // `fullVerified` is still false.
  expect(await phone.getHumanVerificationAccess()).toMatchObject({
    allowed: true,
    popActive: true,
    fullVerified: false,
    submitted: true,
  });
  // The text before the colon names the section to reopen and the rest is the reason, as the
  // expected correction shows.
  await runDevAction('verification/sendBack', amara.id, 'residence: Which house is it?');
  expect(await phone.progress()).toMatchObject({
    locked: false,
    correction: { reason: 'Which house is it?', sections: ['residence'] },
  });
  // A returned case takes changes just in the sections that were reopened, and the identity
  // details aren't among them.
  await expect(phone.saveHumanVerificationClaims(id, claims)).rejects.toThrow('not reopened');
  // The proof from `fillCase` no longer counts once the residence has been sent back. A new proof
  // is enough, though; the address needn't be saved again.
  await expect(phone.submitHumanVerificationCase(id)).rejects.toThrow('Missing: residence GPS.');
  await phone.proveLocation('residence');
  expect(await phone.progress()).toMatchObject({ correction: { waiting: [] } });
  await phone.submitHumanVerificationCase(id);
  // A second round with another section: the earlier face capture is void as well, and a new one
  // completes the case.
  await runDevAction('verification/sendBack', amara.id, 'face_capture: It is too dark.');
  await expect(phone.submitHumanVerificationCase(id)).rejects.toThrow(
    'Missing: live face capture.',
  );
  await phone.filmFace();
  await phone.submitHumanVerificationCase(id);
  // A rejection also leaves a reason, but it locks the case and reopens no section.
  await runDevAction('verification/reject', amara.id, 'The card shows somebody else.');
  expect(await phone.progress()).toMatchObject({
    locked: true,
    correction: { reason: 'The card shows somebody else.', sections: [] },
  });
  // Pushes arrive some time after the action that causes them, so the test has to wait before it
  // reads them.
  await untilSo(async () => (await pushesTo(amara)).length > 1);
  expect((await pushesTo(amara)).map(({ body }) => body)).toEqual([
    'Open your verification to see what comes next.',
    'Open your verification to see what to correct.',
    'Open your verification to see what to correct.',
  ]);
  // The rejection takes back the access granted earlier, and the contact request is refused with
  // it.
  expect(await phone.getHumanVerificationAccess()).toMatchObject({ allowed: false });
  expect(await askChidi()).toContain('Human Verification required');
  await runDevAction('verification/verify', amara.id);
  expect(await phone.getHumanVerificationAccess()).toMatchObject({ fullVerified: true });
  // The same request now goes through. Between the two attempts just the verification has changed,
  // so it is what decides.
  expect(await askChidi()).toBe('request_created');
});

test('evidence is taken after its consent, whole, once, and only from its owner', async () => {
  const chidi = await signUpPerson('Chidi Eze');
  const phone = await openPhone(chidi);
  const other = await openPhone(await signUpPerson('Halima Sani'));
  const { id } = phone;
  // Claims and uploads are tried before any consent, which is why `agree` must not move up.
  await expect(phone.saveHumanVerificationClaims(id, claims)).rejects.toThrow(
    'Agree to the notice',
  );
  await expect(phone.upload('face-live', 'video/mp4')).rejects.toThrow('Agree to the notice');
  const [notice] = notices;
  // Builds a consent to a text that differs from the notice. The server refuses it, so a person
  // can't agree to an outdated wording.
  const changed = phone.consentTo({ ...notice!, text: 'You agree to everything.' });
  await expect(phone.acceptHumanVerificationConsent(id, changed)).rejects.toThrow('has changed');

  await phone.agree();
  // The other person agrees too, so that her refusals below are about ownership and not about a
  // missing consent.
  await other.agree();
  // The size and hash announced are those of the full content, so 'half a' doesn't match them.
  await expect(phone.upload('face-live', 'video/mp4', 'half a')).rejects.toThrow('whole');
  // The format has to suit the type of evidence: a JPEG is refused as 'face-live' but accepted as
  // 'face-fallback' a few lines below.
  await expect(phone.upload('face-live', 'image/jpeg')).rejects.toThrow('Unsupported evidence');
  const video = await phone.upload('face-live', 'video/mp4');
  // Once more, as its answer was lost.
  expect(await phone.upload('face-live', 'video/mp4')).toBe(video);
  const frame = await phone.upload('face-fallback', 'image/jpeg');
  await expect(other.getHumanVerificationProgress(id)).rejects.toThrow(
    'no Human Verification case',
  );
  // She registers them in her own case, so the refusal comes from the uploads, which belong to
  // somebody else.
  await expect(other.registerHumanVerificationLiveCapture(other.id, video, frame)).rejects.toThrow(
    'Upload this evidence again',
  );
  // Kept as a function so that exactly the same request can be sent twice.
  const register = () => phone.registerHumanVerificationLiveCapture(id, video, frame);
  await register();
  // The answer was lost.
  expect(await register()).toMatchObject({ liveCaptureLinked: true });
  // Repeating the same registration is fine, but a frame already used there can't be registered
  // again as a fallback face.
  await expect(phone.registerHumanVerificationFallbackFace(id, frame)).rejects.toThrow('again');

  // The back of a document may follow later.
  const front = await phone.upload('government-document-front', 'image/jpeg');
  // The front's id is kept and sent again together with the back, so the second registration adds
  // to the document and doesn't replace its front.
  await phone.registerDocument({ front });
  const back = await phone.upload('government-document-back', 'image/jpeg');
  await phone.registerDocument({ front, back });
  // On a later visit the phone doesn't know of it any more.
  const newFront = await phone.upload('government-document-front', 'image/jpeg');
  // The five files are the video, the frame, the first front, the back and the new front, which
  // isn't registered yet.
  expect(await filesOf(chidi)).toHaveLength(5);
  // Names no back, yet the back stays: four files remain, namely the video, the frame, the new
  // front and the back.
  await phone.registerDocument({ front: newFront });
  // The replaced front is gone.
  expect(await filesOf(chidi)).toHaveLength(4);
  // Refused if the document had lost its back meanwhile.
  await phone.registerDocument({ front: newFront, back });
  // The first front was removed when it was replaced, so its id can't be registered any more.
  await expect(phone.registerDocument({ front })).rejects.toThrow('again');
});

// Goes through changes of one residence in turn and checks after them whether its GPS proof still
// stands.
test('another place needs a new proof, and a challenge counts once, for its own place', async () => {
  const phone = await openPhone(await signUpPerson('Bayo Ade'));
  const { id } = phone;
  // The first location is the residence, because this test claims no other place.
  const isProven = async () => (await phone.progress()).locations[0]?.gps_complete;
  // Sends the full address with the given fields replaced, so a field left out of `change` goes
  // back to its value in `home`.
  const save = (change: object) =>
    phone.saveHumanVerificationLocationClaim(id, 'residence', { ...home, ...change });
  await phone.agree();
  await save({});
  const evidence = await phone.proveLocation('residence');
  expect(await isProven()).toBe(true);
  // The very same evidence was accepted a moment ago, so a challenge is used up by its first
  // answer.
  await expect(phone.submitHumanVerificationLocationEvidence(id, evidence)).rejects.toThrow(
    'expired',
  );
  // An empty street doesn't count as a move while the rest of the place is the same, so the proof
  // stands.
  await save({ address: '' });
  expect(await isProven()).toBe(true);
  // Another number in the same street is already another place, and the proof is dropped.
  await save({ address: '14 Allen Avenue' });
  expect(await isProven()).toBe(false);
  // The old street isn't in the new city.
  await save({ address: '', city: 'Abuja' });
  // Proven without a street, in the new city. If the server had kept '14 Allen Avenue', the next
  // save would change nothing and the proof would stand; that it is dropped shows that the old
  // street was cleared.
  await phone.proveLocation('residence');
  await save({ address: '14 Allen Avenue', city: 'Abuja' });
  expect(await isProven()).toBe(false);
});

/*
 * Plays the registration through against the development backend, with several people who each
 * have a phone of their own. A phone is the object that load returns, so a call on owner or
 * stranger acts as that person, while runDevAction plays the office. The two people from beforeAll
 * are shared and keep what earlier tests gave them: the first test expects the owner to have
 * exactly one business, so it has to run before the one that founds Ola Stores. Tests that need an
 * account without a past sign up somebody new.
 */
import { losingAnswers } from '@/backend/testing/losingAnswers';
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, sentPushes, signUpPerson } from '@/backend/testing/server';

// It needs a phone.
jest.mock('@/platform/media/documentPicker', () => ({}));

/**
 * The modules are required inside the function, so they load when it runs and not when the test
 * file is read. Should two of them export the same name, the later spread wins.
 */
const load = () => ({
  ...(require('@/server/ask') as typeof import('@/server/ask')),
  ...(require('@/contract/biography/paths') as typeof import('@/contract/biography/paths')),
  ...(require('@/contract/kelbo/acting') as typeof import('@/contract/kelbo/acting')),
  ...(require('./application') as typeof import('./application')),
  ...(require('./existingRegistration') as typeof import('./existingRegistration')),
  ...(require('./wizard') as typeof import('./wizard')),
  ...(require('./registrationService') as typeof import('./registrationService')),
  ...(require('../service/kelboService') as typeof import('../service/kelboService')),
  ...(require('@/contract/kelbo/registration') as typeof import('@/contract/kelbo/registration')),
  ...(require('@/contract/kelbo/enquiries') as typeof import('@/contract/kelbo/enquiries')),
  ...(require('@/contract/kelbo/businesses') as typeof import('@/contract/kelbo/businesses')),
  ...(require('@/contract/kelbo/ownBusinesses') as typeof import('@/contract/kelbo/ownBusinesses')),
  ...(require('@/contract/kelbo/professionalProfile') as typeof import('@/contract/kelbo/professionalProfile')),
});

type Phone = ReturnType<typeof load>;

let owner: Phone;
let ownerPerson: Person;
let stranger: Phone;
let strangerPerson: Person;

beforeAll(async () => {
  [ownerPerson, strangerPerson] = await Promise.all([
    signUpPerson('Ola Owner'),
    signUpPerson('Eve Stranger'),
  ]);
  owner = await createPhone(ownerPerson, load);
  stranger = await createPhone(strangerPerson, load);
});

/**
 * Filled in far enough that submission passes once the address and authority papers are uploaded.
 */
const form = {
  legalName: 'Ola Ventures',
  entity: 'Informal / unregistered business',
  country: 'NG',
  industry: 'Trade & retail',
  category: 'General retail',
  email: 'ola@example.com',
  phone: '1',
  address: 'Yaba',
  city: 'Lagos',
  state: 'Lagos',
  sameAddress: true,
  activities: ['Wholesale'],
  otherActivities: 'Import of lace',
  coverage: 'Lagos, Ogun',
  role: 'Proprietor',
  authorityBasis: 'Other',
  authorityDetails: 'It is mine.',
  declaration: true,
};

/**
 * Starts with the signature of a PDF, which the upload needs: other bytes are refused below
 * although they are declared as application/pdf.
 */
const pdf = Buffer.from('%PDF-1.4 paper');

/**
 * The size counts the raw bytes, not the base64 text: 14 for this paper, whose encoded form has 20
 * characters. Phone and person are separate parameters, so a phone can be made to ask in somebody
 * else's name.
 */
const upload = (phone: Phone, me: Person, id: string, slot: string, content = pdf) =>
  phone.askRegistration(me.id, phone.uploadEvidence, {
    id,
    slot,
    original_name: 'paper.pdf',
    mime_type: 'application/pdf',
    byte_size: content.length,
    content_base64: content.toString('base64'),
  });

test('only complete registrations of one’s own are submitted, and then stay as they are', async () => {
  const id = crypto.randomUUID();
  // Each save names the revision it is based on. The first, at 0, creates revision 1; a second one
  // at 0 is refused, as if another phone had saved in between.
  const save = (phone: Phone, me: Person, revision: number, form_data: object = form) =>
    phone.askRegistration(me.id, phone.saveRegistration, {
      id,
      revision,
      current_section: 0,
      form_data: { ...form_data },
    });
  const submit = (revision: number) =>
    owner.askRegistration(ownerPerson.id, owner.submitRegistration, { id, revision });

  expect(await save(owner, ownerPerson, 0)).toMatchObject({ revision: 1, form_data: form });
  await expect(save(owner, ownerPerson, 0)).rejects.toThrow('another phone');
  // The stranger names the right revision, so what stops this save is whose draft it is.
  await expect(save(stranger, strangerPerson, 1)).rejects.toThrow('another phone');
  await expect(upload(stranger, strangerPerson, id, 'address')).rejects.toThrow('not there');
  // Here the stranger's phone uses the owner's id. askRegistration compares it with the person
  // signed in on that phone and throws before anything is sent.
  await expect(save(stranger, ownerPerson, 1)).rejects.toThrow('Registration session changed');

  // The form is complete but its papers are missing. The same submit(1) passes further down,
  // because uploads leave the revision at 1.
  await expect(submit(1)).rejects.toThrow('Complete the remaining sections.');
  const disguised = Buffer.from('<script>');
  await expect(upload(owner, ownerPerson, id, 'address', disguised)).rejects.toThrow(
    'Select a PDF',
  );
  await upload(owner, ownerPerson, id, 'address');
  // Its answer was lost.
  await upload(owner, ownerPerson, id, 'address');
  await upload(owner, ownerPerson, id, 'authority');
  const submitted = { status: 'submitted', version: 1 };
  expect(await submit(1)).toMatchObject(submitted);
  // Its answer was lost, too.
  expect(await submit(1)).toMatchObject(submitted);
  // The revision still matches, so it is the submission that closes the draft to changes and to
  // further papers.
  await expect(save(owner, ownerPerson, 1)).rejects.toThrow('can’t be changed');
  await expect(upload(owner, ownerPerson, id, 'other')).rejects.toThrow('Nothing more');
  const [draft] = await owner.listRegistrationDrafts(ownerPerson.id);
  expect(draft).toMatchObject({ id, review: { status: 'submitted' } });
  // Three uploads succeeded, but the repeated one for the address didn't add a second paper.
  expect(draft?.evidence).toHaveLength(2);
  // Submitting has also created the business, under the legal name from the form and with its
  // review pending.
  const businesses = await owner.kelboRequest(owner.myBusinesses, {});
  expect(businesses).toMatchObject([
    { legal_name: 'Ola Ventures', verification_level: 'pending', review: { decision: 'pending' } },
  ]);

  // While a registration is corrected, its business can't be changed elsewhere: the correction would undo it.
  const businessId = businesses[0]?.id ?? '';
  await runDevAction('kelbo-office/sendBack', businessId, 'Which city?');
  const rename = () =>
    owner.kelboRequest(owner.saveOwnedBusiness, { businessId, trading_name: 'Ola' });
  await expect(rename()).rejects.toThrow('only its registration can be corrected');
  // The business leads back to its draft through draft_id and carries the office's question as the
  // reason.
  expect(await owner.kelboRequest(owner.myBusinesses, {})).toMatchObject([
    { registration: { draft_id: id, status: 'corrections_requested', reason: 'Which city?' } },
  ]);
  // Approval ends the correction, so the rename that was just refused now goes through.
  await runDevAction('kelbo-office/approve', businessId);
  await rename();
  // The passport is built from the form: the ticked activities are followed by the typed one, and
  // the coverage "Lagos, Ogun" is split into two areas.
  expect(await owner.kelboRequest(owner.myBusinesses, {})).toMatchObject([
    {
      passport: {
        capabilities: ['Wholesale', 'Import of lace'],
        service_areas: ['Lagos', 'Ogun'],
      },
    },
  ]);
});

test('a new rule asks its owner for what is missing, and the office accepts it', async () => {
  const businessId = await runDevAction<string>('kelbo/found', strangerPerson.id, 'Eve & Co');
  const title = `Fire safety ${businessId}`;
  // Requirements are separated by semicolons, each with a label and a type. Insurer, with its
  // question mark, is optional: it is left unanswered below and the update can still be submitted.
  const asked = 'Certificate = evidence; Staff are trained = boolean; Insurer = text?';
  await runDevAction('kelbo-policies/publish', 'new', `${title}: ${asked}`);
  // Reads the business again on each call, so the status is the one after the latest step. It
  // throws if the rule isn't there, which keeps a missing update from looking like a wrong status.
  const updateNow = async () => {
    const [business] = await stranger.kelboRequest(stranger.myBusinesses, {});
    const update = business?.policy_updates[0];
    if (!update) throw new Error('The rule has not reached the business.');
    return update;
  };
  const { id, draft_id, requirements } = await updateNow();
  // The keys come with the update and follow the order of the text above: first the certificate,
  // then the training.
  const [certificate, training] = requirements.map(({ key }) => key);
  // Answers just the yes-or-no question. The certificate is a paper and has to go through upload.
  const save = (phone: Phone, me: Person, revision: number) =>
    phone.askRegistration(me.id, phone.savePolicyUpdate, {
      id,
      revision,
      answers: { [training ?? '']: true },
    });
  const submit = (revision: number) =>
    stranger.askRegistration(strangerPerson.id, stranger.submitPolicyUpdate, { id, revision });

  // The owner is properly signed in on this phone, but the update belongs to the stranger's
  // business.
  await expect(save(owner, ownerPerson, 0)).rejects.toThrow('has changed');
  await expect(submit(0)).rejects.toThrow('This is still missing: Certificate.');
  expect(await save(stranger, strangerPerson, 0)).toMatchObject({ status: 'in_progress' });
  // A policy update takes its papers in slots named "policy_" plus the key of the requirement; the
  // slot "other" isn't open here.
  await expect(upload(stranger, strangerPerson, draft_id, 'other')).rejects.toThrow('Nothing more');
  await upload(stranger, strangerPerson, draft_id, `policy_${certificate}`);
  // Revision 1 comes from the save above; the upload in between didn't raise it.
  await submit(1);
  expect(await updateNow()).toMatchObject({ status: 'submitted', evidence: [{}] });
  await runDevAction('kelbo-policies/accept', id);
  expect(await updateNow()).toMatchObject({ status: 'accepted' });
  // Pushes to other people may be in the list as well, so it is narrowed to the stranger.
  const told = (await sentPushes()).filter(
    ({ data }) => data.recipientOvUserId === strangerPerson.id,
  );
  // The newest push stands first: the acceptance, which came last, is at the top.
  expect(told.map(({ data }) => data.title)).toEqual([
    'Registration Update Accepted',
    'Registration Update',
  ]);
  // The update has a draft id and takes papers, yet it isn't listed among the registrations
  // somebody has begun.
  expect(await stranger.listRegistrationDrafts(strangerPerson.id)).toEqual([]);
});

test('owners change branches and details of their own businesses only', async () => {
  const businessId = await runDevAction<string>('kelbo/found', ownerPerson.id, 'Ola Stores');
  const branch = { id: crypto.randomUUID(), name: 'Yaba', address: 'Lagos', country_code: 'NG' };
  // Sends just the details that change. Saving the category leaves the branch from the save before
  // it in place, as the list below shows.
  const save = (phone: Phone, changes: object) =>
    phone.kelboRequest(phone.saveOwnedBusiness, { businessId, ...changes });
  await save(owner, { branch });
  await save(owner, { category: 'Shops' });
  await expect(save(owner, { legal_name: 'Bank' })).rejects.toThrow('can’t be changed');
  await expect(save(owner, { description: 'x'.repeat(50_000) })).rejects.toThrow();
  await expect(save(stranger, { branch })).rejects.toThrow('Only the business owner');
  const businesses = await owner.kelboRequest(owner.myBusinesses, {});
  expect(businesses.find(({ id }) => id === businessId)).toMatchObject({
    category: 'Shops',
    branches: [branch],
  });
  // Others go by the name of an approved business.
  const listed = async (search: string) =>
    (await stranger.kelboRequest(stranger.publicBusinesses, { search, from: '' })).businesses;
  // The id in the name makes the search match this business and no other. The search is in small
  // letters, so it also shows that case doesn't matter.
  const name = `Zuma Bank ${businessId}`;
  await save(owner, { trading_name: name });
  // The owner has saved the new name, but others can't find it until the office has approved it.
  expect(await listed(`bank ${businessId}`)).toEqual([]);
  const approve = (shown: string) => runDevAction('kelbo-office/rename', businessId, shown);
  // The office has to approve the very name that is waiting; any other is refused.
  await expect(approve('Ola Foods')).rejects.toThrow('doesn’t wait any more');
  await approve(name);
  expect(await listed(`bank ${businessId}`)).toHaveLength(1);
  // A search also matches the name of a country, though businesses store its code. Comparing sets
  // fails on an empty result too, so the search must have found something.
  const inNigeria = await listed('Nigeria');
  expect(new Set(inNigeria.map((one) => one.country_code))).toEqual(new Set(['NG']));
  // The same kind of change passed earlier in this test; the suspension is what blocks it now.
  await runDevAction('kelbo-office/suspend', businessId);
  await expect(save(owner, { category: 'Other' })).rejects.toThrow('suspended');
});

test('applying needs more than the phone’s word', async () => {
  // The phone claims to be verified, but its case id has just been made up, so the server has no
  // such case.
  const application = {
    legal_name: 'Ola',
    category: 'Shops',
    country_code: 'NG',
    description: '',
    human_verification_case_id: crypto.randomUUID(),
    human_verification_status: 'verified',
  };
  await expect(owner.kelboRequest(owner.applyForBusiness, application)).rejects.toThrow(
    'Valid Human Verification',
  );
});

test('an application whose answer was lost makes one business', async () => {
  // Somebody new has no businesses yet, so a single entry at the end proves that the three
  // attempts made just one.
  const bisi = await signUpPerson('Bisi Ade');
  const phone = await createPhone(bisi, load);
  await runDevAction('verification/vouch', bisi.id);
  const typed = { legalName: 'Bisi Foods', category: 'Food', description: 'Small chops' };
  // The phone keeps it with the form, also while the app is closed.
  let form = { ...phone.emptyApplication, ...typed };
  // The callback puts what was sent into the form, and the next attempt passes it back. That link
  // lets a repeated application end up at the same business.
  const apply = () =>
    phone.submitApplication(bisi.id, form, (sent) => (form = { ...form, sent }), 'Not verified.');
  // The request fails on the phone because its answer is lost. That failure is expected, so it is
  // swallowed and the test goes on to the repeat.
  await losingAnswers(/applications/, () => apply().catch(() => {}));
  // The name changes between two attempts. The one business must end up with the newer name, so a
  // repeat has to update it and not merely be recognised.
  form = { ...form, legalName: 'Bisi Ade Foods' };
  await losingAnswers(/applications/, () => apply().catch(() => {}));
  await apply();
  expect(await phone.kelboRequest(phone.myBusinesses, {})).toMatchObject([
    { legal_name: 'Bisi Ade Foods' },
  ]);

  // It has no papers in which the office's answer could stand.
  const [business] = await phone.kelboRequest(phone.myBusinesses, {});
  // Loads the business anew each time, because the reason has to follow the office: the rejection
  // replaces the question asked when it was put on hold.
  const read = async () => {
    const [found] = await phone.kelboRequest(phone.myBusinesses, {});
    return phone.existingRegistration(bisi.id, found!)?.reason;
  };
  await runDevAction('kelbo-office/hold', business!.id, 'Where is the shop?');
  expect(await read()).toBe('Where is the shop?');
  await runDevAction('kelbo-office/reject', business!.id, 'There is no such shop.');
  expect(await read()).toBe('There is no such shop.');
});

test('a registration whose first answer was lost opens all the same', async () => {
  const bisi = await signUpPerson('Bisi Ade');
  const phone = await createPhone(bisi, load);
  const options = { owner: bisi.id, draftId: '', onClose: () => {} };
  const wizard = phone.openWizard({ ...options, leaveSlot: { current: null } } as never);
  await losingAnswers(/registration-drafts/, () => wizard.start());
  // Exactly one draft exists, and the wizard holds that same id. The lost answer has led neither
  // to a second draft nor to a wizard without one.
  expect(await phone.listRegistrationDrafts(bisi.id)).toMatchObject([
    { id: wizard.saver.store.getState().draft?.id },
  ]);
});

test('professions are declared with an approved biography, and then acted upon', async () => {
  const { ask, kelboRequest, clientRegistration, registerAsClient } = owner;
  const register = (professions: string[]) =>
    kelboRequest(registerAsClient, { track: 'professional', professions });
  // Nothing has been approved for this person yet, so the profession is refused however it is
  // spelled.
  await expect(register(['Tailor'])).rejects.toThrow('biography');

  const { claim } = await ask(owner.createClaim, {
    category: 'profession',
    claimType: 'profession',
    statement: 'My professional field is Fashion & Tailoring.',
    structuredData: { profession: 'Fashion & Tailoring' },
  });
  const chosen = {
    selectedClaimIds: [claim.id],
    disclosureAudience: 'orvanta_users' as const,
    consentForBiography: true as const,
  };
  // The way to an approved biography has a fixed order: select the claim, draft a text from it,
  // then approve that draft by its id.
  await ask(owner.changeSelection, chosen);
  const { storyDraftId } = await ask(owner.draftBiography, { ...chosen, style: 'general' });
  await ask(owner.approveStory, { storyDraftId, approveExactText: true });

  // Professions are compared without regard to case, so these two count as the same one. The next
  // call shows that spaces around a name are trimmed.
  await expect(register(['Tailor', 'tailor'])).rejects.toThrow('distinct');
  expect(await register([' Tailor '])).toMatchObject({ professions: ['Tailor'] });
  // Registering as an individual adds to the registration. The empty list here doesn't erase
  // "Tailor", which is still there in the next answer.
  await kelboRequest(registerAsClient, { track: 'individual', professions: [] });
  expect(await kelboRequest(clientRegistration, {})).toMatchObject({
    mirelStatus: 'complete',
    individualRegisteredAt: expect.stringContaining('T'),
    professions: ['Tailor'],
  });
  const isProfessional = async () => (await kelboRequest(owner.actingCapacity, {})).professional;
  expect(await isProfessional()).toBe(true);
  // Withdrawing the biography takes away the professional capacity. Approving one again restores
  // it without a new declaration.
  await ask(owner.revokeStory, {});
  expect(await isProfessional()).toBe(false);

  // What was begun with it goes on without it.
  await ask(owner.draftBiography, { ...chosen, style: 'general' }).then((draft) =>
    ask(owner.approveStory, { storyDraftId: draft.storyDraftId, approveExactText: true }),
  );
  const { businesses } = await kelboRequest(owner.publicBusinesses, {});
  const acting = { capacity: 'professional' } as const;
  // The digit completes the request id, so each enquiry has its own and the second isn't taken for
  // a repeat of the first.
  const enquire = (digit: number) =>
    owner.actInKelboCapacity(acting, owner.enquirySubmit, {
      businessId: businesses[0]?.id ?? '',
      requestId: `00000000-0000-4000-8000-00000000000${digit}`,
      purpose: 'general',
      subject: `Thread ${digit}`,
      message: 'Do you have any?',
    });
  await enquire(1);
  await ask(owner.revokeStory, {});
  // After the first revocation this was false. Now an enquiry has been sent as a professional, so
  // the capacity stays for following it up, while a new enquiry is still refused.
  expect(await isProfessional()).toBe(true);
  await expect(enquire(2)).rejects.toThrow('needs an approved Mirel biography');
  expect(await owner.actInKelboCapacity(acting, owner.enquirySent)).toHaveLength(1);
});

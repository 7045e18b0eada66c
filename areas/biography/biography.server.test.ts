/*
 * Runs the biography service on the phones of several people against a test server, and checks
 * what a writer's choices let others see. A claim is a single fact with an audience of its own. To
 * appear in a biography it must also be selected, drafted, approved and given presentation
 * choices, which is the path `publish` takes. All tests but the last start from `signUpWriter` and
 * address its claims by index: 0 is the profession, 1 the job, 2 the apprenticeship.
 */
import { createPhone } from '@/backend/testing/phone';
import {
  type Person,
  runDevAction,
  sentPushes,
  serverAddress,
  signUpPerson,
} from '@/backend/testing/server';
import type { MirelClaim, NewClaim } from '@/contract/biography/records';

const openPhone = (person: Person) =>
  createPhone(person, () => require('./service') as typeof import('./service'));

const claimOf = (category: string, statement: string, structuredData = {}): NewClaim => ({
  category,
  claimType: category,
  statement,
  structuredData,
});

/**
 * The responsibilities aren't part of the statement. Tests look for "agbada" to learn whether
 * these structured details reach a reader or stay hidden with the job.
 */
const job = claimOf('employment', 'Master Tailor at Nwosu Bespoke.', {
  role: 'Master Tailor',
  organisation: 'Nwosu Bespoke',
  period: '2014–2019',
  responsibilities: 'I cut every agbada myself',
});
const field = claimOf('profession', 'My professional field is Fashion & Tailoring.', {
  profession: 'Fashion & Tailoring',
});
const apprenticeship = claimOf('education', 'Pattern cutting — Madam Ronke’s workshop.');

const everything = {
  nameApproved: true,
  titleApproved: true,
  portraitApproved: false,
  visibleSections: ['introduction', 'career', 'credentials'],
  timelineEnabled: false,
};

/** The invitation that the person's phone was told of last. */
async function invitationOf({ id }: Person): Promise<string> {
  // The person is recognised by their id in the push's details. The first match is taken, and a
  // reminder carries the same invitation, so repeated pushes to a friend don't matter here.
  const push = (await sentPushes()).find(
    ({ data, details }) => data.type === 'mirel_attestation_invitation' && details.includes(id),
  );
  return push?.data.invitationId ?? '';
}

/** What the business network goes by. */
async function statusOf(claim: MirelClaim): Promise<string> {
  const rows = await (await fetch(`${serverAddress()}/dev/biography`)).json();
  const { details } =
    (rows as { key: string; details: string }[]).find(({ key }) => key === claim.id) ?? {};
  // Takes what follows "biography " in the row's details, such as "complete" or "stale". A claim
  // without a row gives "".
  return details?.split('biography ')[1] ?? '';
}

/**
 * The claims are created one after another, not in parallel, so that their order is fixed. Tests
 * count on it when they read `own[1]` or compare the paragraphs of a biography.
 */
async function signUpWriter() {
  const ada = await signUpPerson('Ada Nwosu');
  const phone = await openPhone(ada);
  const make = async (claim: NewClaim) => (await phone.createMirelClaim(claim)).claim;
  const claims = [await make(field), await make(job), await make(apprenticeship)] as const;
  return { ada, phone, claims };
}

/** The id of the request. */
async function askToConnect(sender: Person, receiver: Person): Promise<string> {
  const people = { p_from_user_id: sender.id, p_to_user_id: receiver.id, p_note: '' };
  await sender.client.rpc('orvanta_send_contact_request', people).throwOnError();
  const list = { p_user_id: receiver.id, p_direction: 'incoming' };
  const { data } = await receiver.client.rpc('orvanta_list_contact_requests', list);
  // Reads the id from the receiver's side. The first entry is the right one as long as the
  // receiver has no other incoming request, as with somebody who has just signed up.
  return data?.[0].supabaseId;
}

type Phone = Awaited<ReturnType<typeof openPhone>>;

/**
 * The order matters: a preview is refused while none of its facts is permitted, approval needs the
 * draft's id, and the choices belong to that same draft. A refusal at any step rejects the whole
 * call.
 */
async function publish(phone: Phone, claims: readonly MirelClaim[], audience?: 'contacts') {
  const ids = claims.map(({ id }) => id);
  await phone.updateMireliBiographySelection(ids, true, audience);
  const { storyDraftId, draft } = await phone.previewMireliBiography(ids, 'general', audience);
  await phone.approveMirelStory(storyDraftId);
  await phone.saveMirelPresentationChoices(storyDraftId, everything);
  return { storyDraftId, draft };
}

test('a claim sent twice is one, and each contact confirms it once', async () => {
  const { ada, phone, claims } = await signUpWriter();
  // `signUpWriter` has sent this claim already, so these two make three sends, two of them at the
  // same time. All must end in the one id.
  const again = await Promise.all([phone.createMirelClaim(job), phone.createMirelClaim(job)]);
  expect(again.map(({ claim }) => claim.id)).toEqual([claims[1].id, claims[1].id]);
  // The dates come from the period "2014–2019": a bare year starts on its first day and ends on
  // its last.
  expect(claims[1]).toMatchObject({
    start_date: '2014-01-01',
    end_date: '2019-12-31',
    claim_state: 'claimed',
    visibility: 'orvanta_users',
    sensitive: false,
    attestation_count: 0,
  });

  const friends = await Promise.all(['Ben', 'Chi', 'Dan'].map((name) => signUpPerson(name)));
  const invite = (friend: Person) =>
    phone.createMirelAttestationInvitation(claims[1].id, friend.id);
  // Nobody is connected yet. The same call succeeds in the loop once the friend is a contact.
  await expect(invite(friends[0] as Person)).rejects.toThrow('Only your Orvanta contacts');
  for (const [index, friend] of friends.entries()) {
    await runDevAction('people/connect', ada.id, friend.id);
    // Who hasn't answered is reminded, and finds the same invitation.
    await Promise.all([invite(friend), invite(friend)]);
    const theirs = await openPhone(friend);
    const id = await invitationOf(friend);
    expect((await theirs.loadOpenAttestations()).invitations).toEqual([
      { id, owner_id: ada.id, owner_name: 'Ada Nwosu', statement: job.statement },
    ]);
    // The invitation is for the friend alone: even the writer who sent it can't open it.
    await expect(phone.loadMirelAttestation(id)).rejects.toThrow('no longer open');
    // The progress is read before this friend answers, so it equals the index: "0 of 3" for the
    // first, "2 of 3" for the last.
    expect(await theirs.loadMirelAttestation(id)).toMatchObject({
      owner: { display_name: 'Ada Nwosu' },
      claim: { statement: job.statement, attestation_progress: `${index} of 3` },
    });
    // Both answers arrive together and both succeed, yet count once: the total after three friends
    // is 3, not 6. A different answer afterwards is refused.
    await Promise.all([1, 2].map(() => theirs.respondMirelAttestation(id, 'yes')));
    await expect(theirs.respondMirelAttestation(id, 'dont_know')).rejects.toThrow('already');
    await expect(invite(friend)).rejects.toThrow('already confirmed');
    expect((await theirs.loadOpenAttestations()).invitations).toEqual([]);
  }
  const { claims: own } = await phone.loadMirelProfile(ada.id);
  expect(own[1]).toMatchObject({ attestation_count: 3, attestation_status: 'community_attested' });
});

test('others see only the claims that are for them', async () => {
  const { ada, phone, claims } = await signUpWriter();
  const [ben, eve] = [await signUpPerson('Ben'), await signUpPerson('Eve')];
  await runDevAction('people/connect', ada.id, ben.id);
  const shownTo = async (person: Person) => {
    const profile = await (await openPhone(person)).loadMirelProfile(ada.id);
    expect(profile.owner).toBe(person === ada);
    return profile.claims.map(({ category }) => category);
  };
  // Before anything is published, others get no claims at all, even though the job's audience
  // already includes all users. The owner sees all three.
  expect([await shownTo(eve), (await shownTo(ada)).length]).toEqual([[], 3]);
  await publish(phone, claims);
  await phone.updateMirelClaimPrivacy(claims[0].id, 'contacts');
  await phone.updateMirelClaimPrivacy(claims[2].id, 'public', true);
  // Eve isn't a contact, so the profession is hidden from her but not from Ben. The
  // apprenticeship, set to public with the extra `true`, reaches neither.
  expect(await shownTo(eve)).toEqual(['employment']);
  expect(await shownTo(ben)).toEqual(['profession', 'employment']);
  await runDevAction('biography/withdraw', claims[1].id);
  expect(await shownTo(ben)).toEqual(['profession']);
  await phone.revokeApprovedMirelStory();
  // Revoking the story hides the remaining claims from others. The owner keeps all three,
  // including the withdrawn one.
  expect([await shownTo(ben), (await shownTo(ada)).length]).toEqual([[], 3]);

  await phone.updateMirelClaimPrivacy(claims[0].id, 'private');
  const invite = phone.createMirelAttestationInvitation(claims[0].id, ben.id);
  await expect(invite).rejects.toThrow('Only you can see this now');
  // Eve is told that the claim can't be found, not that it belongs to someone else, so the answer
  // doesn't confirm the id.
  const other = (await openPhone(eve)).updateMirelClaimPrivacy(claims[0].id, 'public');
  await expect(other).rejects.toThrow('could not be found');
});

test('a biography is shown as approved, without hidden sections, until a source changes', async () => {
  const { ada, phone, claims } = await signUpWriter();
  const ben = await signUpPerson('Ben');
  await runDevAction('people/connect', ada.id, ben.id);
  const bens = await openPhone(ben);
  const seen = () => bens.loadMireliAcceptedContactBiography(ada.id);

  // A rejected `publish` turns into its error here, which has neither property, so both names come
  // out undefined. Had it succeeded, they would hold an id and a draft.
  const { storyDraftId, draft } = await publish(phone, claims, 'contacts').catch((error) => error);
  // Claims for all users of Orvanta aren't offered for a biography that only contacts see.
  expect([storyDraftId, draft]).toEqual([undefined, undefined]);
  await publish(phone, claims);
  // The paragraphs follow the order of the claims. The job's adds the responsibilities, closed
  // with a full stop, and only the apprenticeship counts as a credential.
  expect(await seen()).toMatchObject({
    mode: 'biography',
    biography: {
      shortIntroduction: field.statement,
      fullBiography: [
        field.statement,
        `${job.statement} I cut every agbada myself.`,
        apprenticeship.statement,
      ].join('\n\n'),
      credentialIndicators: [{ id: claims[2].id, statement: apprenticeship.statement }],
    },
  });

  const { storyDraftId: approved } = await phone.loadMirelPresentationChoices();
  const onlyIntroduction = {
    ...everything,
    titleApproved: false,
    visibleSections: ['introduction'],
  };
  await phone.saveMirelPresentationChoices(approved, onlyIntroduction);
  const { biographyPresentation } = await bens.loadMirelProfile(ada.id);
  // Searches the whole answer as text, so that a hidden section can't slip through in a field that
  // the screen doesn't show.
  expect(JSON.stringify(biographyPresentation)).not.toMatch(/Bespoke|agbada|Ronke/);
  expect(biographyPresentation).toMatchObject({ displayName: 'Ada Nwosu', professionalTitle: '' });

  await phone.saveMirelPresentationChoices(approved, everything);
  // Hiding one fact takes its paragraph out of the approved biography at once, for the owner's own
  // view too. Making it public again further down brings the paragraph back without another
  // approval.
  await phone.updateMirelClaimPrivacy(claims[1].id, 'private');
  const withoutJob = {
    mode: 'biography',
    biography: { fullBiography: [field.statement, apprenticeship.statement].join('\n\n') },
  };
  expect(await seen()).toMatchObject(withoutJob);
  const { biographyPresentation: own } = await phone.loadMirelProfile(ada.id);
  expect(JSON.stringify(own)).not.toMatch(/Bespoke|agbada/);
  expect(await statusOf(claims[0])).toBe('complete');
  await phone.updateMirelClaimPrivacy(claims[1].id, 'public');
  expect(await seen()).toMatchObject({
    biography: { fullBiography: expect.stringContaining('agbada') },
  });
  const eva = await signUpPerson('Eve');
  const eve = await openPhone(eva);
  const request = await askToConnect(ada, eva);
  // Eve isn't a contact yet, but the request sent to her lets her read the biography. Its id is of
  // no use to Ben, and it doesn't open the contacts' view to Eve.
  expect(await eve.loadMireliConreqBiography(request)).toMatchObject({ mode: 'biography' });
  await expect(bens.loadMireliConreqBiography(request)).rejects.toThrow('not available');
  // Withdrawing the permission goes further than hiding: the whole biography becomes unavailable,
  // though the history still calls it published, and the business network sees "stale" instead of
  // "complete".
  await phone.updateMireliBiographySelection([claims[1].id], false);
  expect(await seen()).toMatchObject({ mode: 'not_available' });
  expect((await phone.loadMirelStoryHistory()).history[0]).toMatchObject({
    status: 'published',
    update_available: true,
  });
  expect(await statusOf(claims[0])).toBe('stale');
  await expect(eve.loadMireliAcceptedContactBiography(ada.id)).rejects.toThrow('not available');
});

test('a corrected biography is shown like the one before, but not to more people', async () => {
  const { ada, phone, claims } = await signUpWriter();
  // Claims start out visible to all users, and those aren't offered for a biography limited to
  // contacts, so their audience is changed first.
  for (const { id } of claims) await phone.updateMirelClaimPrivacy(id, 'public');
  await publish(phone, claims, 'contacts');
  const correct = async (audience: 'contacts' | 'public') => {
    const ids = claims.map(({ id }) => id);
    await phone.updateMireliBiographySelection(ids, true, audience);
    const { storyDraftId } = await phone.previewMireliBiography(ids, 'academic', audience);
    await phone.approveMirelStory(storyDraftId);
    const [story] = (await phone.loadMirelStoryVersions()).stories;
    return [(await phone.loadMirelPresentationChoices()).choices, story?.is_shown];
  };
  // For the same audience, the new version inherits the earlier choices and is shown at once. For
  // a wider one, it has no choices and stays hidden until the owner makes them.
  expect(await correct('contacts')).toEqual([everything, true]);
  expect(await correct('public')).toEqual([null, false]);
  expect((await phone.loadMirelProfile(ada.id)).biographyPresentation).toBeUndefined();
});

test('words of the owner go as a whole when a fact behind them is hidden', async () => {
  const { ada, phone, claims } = await signUpWriter();
  const ben = await openPhone(await signUpPerson('Ben'));
  const ids = claims.map(({ id }) => id);
  await phone.updateMireliBiographySelection(ids, true);
  const { storyDraftId: first } = await phone.previewMireliBiography(ids);
  // An edit is saved as a draft with an id of its own, and that is the one to approve. Each of the
  // three paragraphs rests on another claim, in their order.
  const { storyDraftId } = await phone.editMirelStoryDraft(
    first,
    'I work in Fashion & Tailoring.',
    'I work in Fashion & Tailoring.\n\nI led the cutters at Nwosu Bespoke.\n\nI learned pattern cutting.',
  );
  await phone.approveMirelStory(storyDraftId);
  await phone.saveMirelPresentationChoices(storyDraftId, everything);
  const seen = async () =>
    (await ben.loadMirelProfile(ada.id)).biographyPresentation?.story?.full_biography;
  // Ben isn't connected to the writer, so the audience "contacts" hides a fact from him.
  await phone.updateMirelClaimPrivacy(claims[1].id, 'contacts');
  expect(await seen()).toBe('I work in Fashion & Tailoring.\n\nI learned pattern cutting.');
  // The short introduction rests on the profession as well. Without that fact the whole story
  // goes, although the paragraph about pattern cutting would still be allowed.
  await phone.updateMirelClaimPrivacy(claims[0].id, 'contacts');
  expect(await seen()).toBeUndefined();
});

test('only the newest draft can be approved, with facts that are permitted and known', async () => {
  const { phone, claims } = await signUpWriter();
  const ids = claims.map(({ id }) => id);
  expect(await statusOf(claims[0])).toBe('incomplete');
  const preview = () => phone.previewMireliBiography(ids);
  await expect(preview()).rejects.toThrow('None of these facts');
  await phone.updateMireliBiographySelection(ids, true);
  const first = await preview();
  // Passing the first draft's id asks for another wording of the same facts. From then on the
  // first can't be approved.
  const second = await phone.previewMireliBiography(ids, 'general', undefined, first.storyDraftId);
  expect(second.draft).not.toEqual(first.draft);
  await expect(phone.approveMirelStory(first.storyDraftId)).rejects.toThrow('no longer the newest');

  const invented = await phone.editMirelStoryDraft(
    second.storyDraftId,
    'I am a tailor.',
    'I dressed Fela in 1977.\n\nI cut every agbada.',
  );
  // Only the first paragraph lacks a claim to support it, but that blocks the whole draft. The
  // text is kept all the same, and the next edit continues from it.
  expect(invented).toMatchObject({ requiresSourceUpdate: true, publicationAllowed: false });
  await expect(phone.approveMirelStory(invented.storyDraftId)).rejects.toThrow('don’t support');
  const told = await phone.editMirelStoryDraft(
    invented.storyDraftId,
    'I am a tailor.',
    'I am Master Tailor at Nwosu Bespoke.\n\nI learned from Madam Ronke.',
  );
  expect(told.requiresSourceUpdate).toBe(false);

  // The draft uses this fact, so it can be neither listed nor approved without the permission.
  // Giving it back makes the same draft usable again, with no new preview.
  await phone.updateMireliBiographySelection([claims[2].id], false);
  expect((await phone.loadMirelStoryVersions()).stories).toEqual([]);
  await expect(phone.approveMirelStory(told.storyDraftId)).rejects.toThrow('may not be used');
  await phone.updateMireliBiographySelection([claims[2].id], true);
  // Two approvals at once must leave a single published story.
  await Promise.all([1, 2].map(() => phone.approveMirelStory(told.storyDraftId)));
  const { stories } = await phone.loadMirelStoryVersions();
  expect(stories).toMatchObject([{ id: told.storyDraftId, status: 'published' }]);
  expect(await statusOf(claims[0])).toBe('complete');
  await phone.revokeAllMireliBiographyPermissions();
  expect((await phone.loadMirelStoryVersions()).stories).toEqual([]);
  expect((await phone.loadMireliBiographySelection()).selectedClaimIds).toEqual([]);
  // The status tells a full withdrawal from a partial one: "revoked" here, but "stale" where only
  // one fact was taken back.
  expect(await statusOf(claims[0])).toBe('revoked');
});

test('the journey comes back as it was sent, to verified people only', async () => {
  const ada = await signUpPerson('Ada');
  const phone = await openPhone(ada);
  expect(await phone.loadMirelJourney()).toMatchObject({ claims: [] });
  const history = [{ node: 'presence.title', chapter: 'A', answer: 'Dr Ada', factsBefore: {} }];
  const checkpoint = {
    currentNodeKey: 'presence.address',
    currentChapter: 'Professional Presence',
    currentThread: 'Professional Projection',
    currentPrompt: 'How?',
    answerPending: true,
    branchHistory: history,
    establishedFacts: { professionalCaption: 'Dr Ada' },
    biographyState: { chapterStates: { A: 'skipped' } },
    chapterStates: { A: 'skipped' },
    checkpointReason: 'meaningful_interaction' as const,
  };
  await phone.checkpointMirelJourney(checkpoint);
  expect((await phone.loadMirelJourney()).journey).toMatchObject({
    current_node_key: 'presence.address',
    branch_history: history,
    biography_state: checkpoint.biographyState,
  });
  // The same checkpoint was accepted a moment ago, so verification is checked with each save and
  // not just when the journey begins.
  await runDevAction('people/unverify', ada.id);
  await expect(phone.checkpointMirelJourney(checkpoint)).rejects.toThrow('Human Verification');
});

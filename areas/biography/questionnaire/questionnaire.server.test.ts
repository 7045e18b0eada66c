/*
 * Runs the questionnaire on simulated phones against the test server and checks what remains after
 * lost connections, repeated presses, corrections and answers from two phones. Each test signs up
 * a person, opens a phone for them, takes steps such as `answer` and `goBack`, and then looks at
 * the questionnaire's store or at what the server returns. Failures are made by replacing
 * `globalThis.fetch`, which the whole file shares, so it has to be put back after each test.
 */
import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

/** A phone with the questionnaire, and a switch for its network. */
async function openPhone(person: Person) {
  // Required inside the function, so that these modules load when the phone is created and not
  // together with this file. The casts only supply types.
  const phone = await createPhone(person, () => ({
    ...(require('./questionnaire') as typeof import('./questionnaire')),
    steps: require('./steps') as typeof import('./steps'),
    service: require('../service') as typeof import('../service'),
  }));
  // Each call makes a new questionnaire for the same person on the same phone, like starting the
  // app again. What the next one knows has to come from the phone's storage or the server, not
  // from the previous store.
  const open = async () => {
    const questionnaire = phone.createQuestionnaire(person.id);
    await questionnaire.open();
    return questionnaire;
  };
  return { ...phone, open };
}

/**
 * Kept before any test replaces `fetch`, since both the way back online and the simulated failures
 * need the real one.
 */
const network = globalThis.fetch;
const setOnline = (isOnline: boolean) => {
  globalThis.fetch = isOnline
    ? network
    : async (...request) => {
        // Human Verification is reached, the biography isn't.
        if (String(request[0]).includes('/mirel/')) throw new TypeError('Network request failed');
        return network(...request);
      };
};
// Also undoes the replacements that tests assign directly, even if an expectation fails before
// they restore `fetch` themselves.
afterEach(() => setOnline(true));

async function signUpVerified(): Promise<Person> {
  const person = await signUpPerson('Ada Nwosu');
  await runDevAction('verification/vouch', person.id);
  return person;
}

test('answers given without a network are still there, and reach the server later', async () => {
  const person = await signUpVerified();
  const phone = await openPhone(person);
  const { answer, skip, openChapter } = phone.steps;
  const first = await phone.open();
  expect(first.store.getState().page).toBe('welcome');
  await answer(first, 'Dr Ada Nwosu');
  setOnline(false);
  await answer(first, 'Dr Nwosu');
  await skip(first);
  expect(first.store.getState()).toMatchObject({
    journey: { currentNodeKey: 'presence.photos' },
    warning: { blocked: false, message: expect.stringContaining('will retry') },
  });

  // The waiting answers can't be sent, so `restore` stops before loading from the server and the
  // phone's own version is shown. Its history isn't empty, hence 'resume' and not 'welcome'.
  const second = await phone.open();
  expect(second.store.getState()).toMatchObject({
    page: 'resume',
    journey: {
      currentNodeKey: 'presence.photos',
      establishedFacts: { professionalAddress: 'Dr Nwosu' },
    },
  });
  openChapter(second, 'identity.field');
  second.store.setState({ text: 'Tailoring' });
  // Unlike the form of address above, this answer doesn't move on without a network: the question
  // stays and so does the typed text.
  expect(await answer(second, 'Tailoring')).toBe(false);
  expect(second.store.getState()).toMatchObject({
    text: 'Tailoring',
    journey: { currentNodeKey: 'identity.field' },
  });

  setOnline(true);
  const third = await phone.open();
  expect(third.store.getState()).toMatchObject({
    page: 'resume',
    warning: { message: '' },
    journey: { currentNodeKey: 'presence.photos' },
  });
  // Two answers and one skipped question make three entries. The refused 'Tailoring' left none,
  // which is also why the journey is back at `presence.photos`.
  expect((await phone.service.loadMirelJourney()).journey?.branch_history).toHaveLength(3);
});

test('a second press makes no second claim, and going back brings the answers back', async () => {
  const person = await signUpVerified();
  const phone = await openPhone(person);
  const { answer, goBack, openChapter } = phone.steps;
  const questionnaire = await phone.open();
  openChapter(questionnaire, 'identity.field');
  await Promise.all([answer(questionnaire, 'Business'), answer(questionnaire, 'Technology')]);
  const { claims } = await phone.service.loadMirelJourney();
  expect(claims).toMatchObject([{ statement: 'My professional field is Business.' }]);
  await goBack(questionnaire);
  expect(questionnaire.store.getState()).toMatchObject({
    text: 'Business',
    journey: { currentNodeKey: 'identity.field', establishedFacts: {}, branchHistory: [] },
  });

  // The corrected answer takes the place of the claim, and its readers.
  await phone.service.updateMirelClaimPrivacy(claims[0]?.id ?? '', 'private');

  // Also when its reply gets lost, and it is changed once more.
  globalThis.fetch = async (...request) => {
    // The request is carried out first and only its reply is dropped, so the server has the claim
    // while the phone sees a failure.
    const reply = await network(...request);
    if (String(request[0]).endsWith('/mirel/claims')) throw new TypeError('Network request failed');
    return reply;
  };
  expect(await answer(questionnaire, 'Weaving')).toBe(false);
  globalThis.fetch = network;

  await answer(questionnaire, 'tailoring.');
  await answer(questionnaire, 'hand-stitching');
  openChapter(questionnaire, 'identity.field');
  await answer(questionnaire, 'Fashion');
  // 'Business', 'Weaving', 'tailoring.' and 'Fashion' all answered the same question. One claim
  // about the field remains, with the last wording and the visibility set after the first.
  expect((await phone.service.loadMirelJourney()).claims).toMatchObject([
    { statement: 'Hand-stitching is part of my professional specialisation.' },
    { statement: 'My professional field is Fashion.', visibility: 'private' },
  ]);
});

test('two phones answer at the same time, and all answers stay', async () => {
  const person = await signUpVerified();
  const [one, other] = [await openPhone(person), await openPhone(person)];
  const first = await one.open();
  await one.steps.answer(first, 'Dr Ada Nwosu');
  const second = await other.open();
  setOnline(false);
  await one.steps.answer(first, 'Dr Nwosu');
  await one.steps.answer(first, 'Female');
  setOnline(true);
  other.steps.openChapter(second, 'project.has');
  await other.steps.answer(second, 'Yes — add one');
  await other.steps.answer(second, 'Agbada house');

  // The phone that has waited brings its own answers, and goes on where the last one was given.
  const facts = {
    professionalCaption: 'Dr Ada Nwosu',
    professionalAddress: 'Dr Nwosu',
    gender: 'Female',
    projectName: 'Agbada house',
  };
  // This phone had itself stopped at `presence.photos`. It now stands at `project.role`, where the
  // other phone's later answer led.
  const reopened = await one.open();
  expect(reopened.store.getState().journey).toMatchObject({
    currentNodeKey: 'project.role',
    establishedFacts: facts,
  });
  // The other one was open all the time.
  await other.steps.answer(second, 'I cut');
  expect(second.store.getState().journey).toMatchObject({
    currentNodeKey: 'project.outcome',
    establishedFacts: { ...facts, projectRole: 'I cut' },
  });
});

test('a lost answer of the server takes no step back', async () => {
  const phone = await openPhone(await signUpVerified());
  const questionnaire = await phone.open();
  await phone.steps.answer(questionnaire, 'Dr Ada');
  globalThis.fetch = async (...request) => {
    await network(...request);
    throw new TypeError('Network request failed');
  };
  await phone.steps.answer(questionnaire, 'Dr Nwosu');
  globalThis.fetch = network;
  await phone.steps.goBack(questionnaire);
  // 'Dr Nwosu' had moved on to `presence.gender`, so one step back is `presence.address`. Had the
  // lost reply undone that step, this would be `presence.title`.
  expect(questionnaire.store.getState().journey.currentNodeKey).toBe('presence.address');
});

test('after a correction that was skipped, another skill makes a claim of its own', async () => {
  const phone = await openPhone(await signUpVerified());
  const { answer, goBack, skip, openChapter } = phone.steps;
  const questionnaire = await phone.open();
  // Three answers lead from `skills.primary` to `skills.more`, so a single `goBack` afterwards
  // returns to `skills.experience`.
  const tellSkill = async (name: string) => {
    openChapter(questionnaire, 'skills.primary');
    for (const text of [name, `All of ${name}`, 'At school']) await answer(questionnaire, text);
  };
  await tellSkill('Cutting');
  await goBack(questionnaire);
  await skip(questionnaire);
  await tellSkill('Weaving');
  await goBack(questionnaire);
  // Another way than before, past the question.
  await goBack(questionnaire);
  await goBack(questionnaire);
  await tellSkill('Weaving');
  await goBack(questionnaire);
  openChapter(questionnaire, 'project.has');
  await answer(questionnaire, 'Not yet');
  await tellSkill('Sewing');
  const { claims } = await phone.service.loadMirelJourney();
  // 'Weaving' was told twice but appears once, because the second telling came after going back
  // through its questions. 'Cutting' and 'Sewing' keep claims of their own.
  expect(claims.map(({ statement }) => statement.split(' ')[0])).toEqual([
    'Cutting',
    'Weaving',
    'Sewing',
  ]);
});

test('whoever has no verified identity is sent there', async () => {
  const phone = await openPhone(await signUpPerson('Ada'));
  expect((await phone.open()).store.getState().page).toBe('blocked');
});

import { createPhone } from '@/backend/testing/phone';
import { type Person, runDevAction, signUpPerson } from '@/backend/testing/server';

/** A phone with the questionnaire, and a switch for its network. */
async function openPhone(person: Person) {
  const phone = await createPhone(person, () => ({
    ...(require('./questionnaire') as typeof import('./questionnaire')),
    steps: require('./steps') as typeof import('./steps'),
    service: require('../service') as typeof import('../service'),
  }));
  const open = async () => {
    const questionnaire = phone.createQuestionnaire(person.id);
    await questionnaire.open();
    return questionnaire;
  };
  return { ...phone, open };
}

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
  expect((await phone.service.loadMirelJourney()).claims).toMatchObject([
    { statement: 'Hand-stitching is part of my professional specialisation.' },
    { statement: 'My professional field is Fashion.', visibility: 'private' },
  ]);
});

test('whoever has no verified identity is sent there', async () => {
  const phone = await openPhone(await signUpPerson('Ada'));
  expect((await phone.open()).store.getState().page).toBe('blocked');
});

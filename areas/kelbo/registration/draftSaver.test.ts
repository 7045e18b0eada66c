/*
 * Tests how `DraftSaver` saves by itself, against a small server kept in memory. The server checks
 * revisions, stores what arrives and holds back its answers, so a test can type, flush or open
 * something else while a request is under way. Fake timers drive both the pause before saving and
 * the waiting promises.
 */
import type { RegistrationDraft, StoredRegistration } from '@/contract/kelbo/registration';
import { ServerRefusal } from '@/server/requestErrors';
import { DraftSaver } from './draftSaver';

const draft: RegistrationDraft = {
  id: 'draft',
  revision: 1,
  current_section: 0,
  form_data: { sameAddress: true },
  evidence: [],
  created_at: '',
  updated_at: '',
};

/** Stores what arrives as the server does. Answers wait until they are let go. */
function createServer() {
  let stored: StoredRegistration = draft;
  const waiting: (() => void)[] = [];
  let losesAnswers = false;
  const saver = new DraftSaver({
    list: async () => [stored],
    save: async (sent) => {
      // A save must name the revision that is stored. One that is behind gets a 409, which the
      // saver sees as a refusal and not as a lost connection.
      if (sent.revision !== stored.revision) throw new ServerRefusal('Outdated.', 'old', 409);
      stored = { ...sent, revision: sent.revision + 1 };
      // Taken before the wait, so a later `overwrite` doesn't change an answer that is already on
      // its way.
      const answer = stored;
      // Thrown after storing: the server has the new revision, but the saver doesn't learn of it.
      if (losesAnswers) throw new Error('No connection.');
      await new Promise<void>((resolve) => waiting.push(resolve));
      return answer;
    },
  });
  saver.open(draft);
  return {
    saver,
    stored: () => stored,
    change: (legalName: string) => saver.change({ form_data: { legalName } }),
    /** How many answers were let go. */
    async answer(): Promise<number> {
      // Advancing by 0 lets pending promises run, so a save that has just begun gets as far as
      // `waiting`. The second time, the saver handles the answer.
      await jest.advanceTimersByTimeAsync(0);
      const count = waiting.length;
      for (const resolve of waiting.splice(0)) resolve();
      await jest.advanceTimersByTimeAsync(0);
      return count;
    },
    loseAnswers: (isLost: boolean) => {
      losesAnswers = isLost;
    },
    overwrite: () => {
      // Raises the revision and changes the form, so it matches none of the saves whose answer was
      // lost.
      stored = { ...stored, revision: stored.revision + 1, form_data: { legalName: 'Theirs' } };
    },
  };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('saves after a pause, one request at a time, with what was typed meanwhile', async () => {
  const { saver, change, answer, stored } = createServer();
  change('A');
  await jest.advanceTimersByTimeAsync(1199);
  change('Ad');
  // Each change starts the pause of 1200 anew: 1199 after the second change nothing is stored, and
  // 1 later it is.
  await jest.advanceTimersByTimeAsync(1199);
  expect(stored().revision).toBe(1);
  await jest.advanceTimersByTimeAsync(1);
  expect(stored()).toMatchObject({ revision: 2, form_data: { legalName: 'Ad' } });

  change('Ada');
  // Both wait for the save of "Ad" and then share one save of "Ada", so each call of `answer` lets
  // go exactly one.
  const flushes = [saver.flush(), saver.flush()];
  expect(await answer()).toBe(1);
  expect(saver.store.getState().status).toBe('Unsaved changes');
  expect(await answer()).toBe(1);
  expect(await Promise.all(flushes)).toEqual([true, true]);
  expect(stored()).toMatchObject({ revision: 3, form_data: { legalName: 'Ada' } });
  expect(saver.store.getState()).toMatchObject({ status: 'Saved securely', hasChanges: false });
  expect(await saver.flush()).toBe(true);
  expect(await answer()).toBe(0);
});

test('goes on after a lost answer, but never over what another phone has written', async () => {
  const { saver, change, answer, stored, loseAnswers, overwrite } = createServer();
  loseAnswers(true);
  change('Ada');
  expect(await saver.flush()).toBe(false);
  expect(saver.store.getState()).toMatchObject({ status: 'Not saved — retry', hasChanges: true });

  loseAnswers(false);
  change('Adaeze');
  // Sent with revision 1 while 2 is stored, so it is refused. The stored form equals the lost
  // "Ada", so the saver sends again with 2, which makes 3.
  const flush = saver.flush();
  await answer();
  expect(await flush).toBe(true);
  expect(stored()).toMatchObject({ revision: 3, form_data: { legalName: 'Adaeze' } });

  loseAnswers(true);
  change('Mine');
  await saver.flush();
  overwrite();
  // "Mine" was stored as revision 4 and its answer lost, then "Theirs" became 5. The stored form
  // isn't the lost one, so the refusal stands.
  expect(await saver.flush()).toBe(false);
  expect(stored().form_data.legalName).toBe('Theirs');
  expect(saver.store.getState().problem).toBe('Outdated.');
});

test('an answer for a registration that was closed changes nothing', async () => {
  const { saver, change, answer } = createServer();
  change('Ada');
  const flush = saver.flush();
  saver.open({ ...draft, id: 'other', revision: 7 });
  await answer();
  expect(await flush).toBe(false);
  expect(saver.store.getState()).toMatchObject({ draft: { revision: 7 }, hasChanges: false });
});

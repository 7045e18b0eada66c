/*
 * Moves a person through the questionnaire by answering, skipping, going back, pausing or opening
 * a chapter. Answering, skipping and going back derive a new journey from the one in the store and
 * pass it to the saving step, which shows it, writes it to the phone and then sends it as a
 * checkpoint. An answer that yields a claim has the claim created first, so a refusal there leaves
 * the journey where it was. Opening a chapter touches the store alone. The history entries written
 * on the way forward are what going back reads to restore the earlier question and facts.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import type {
  CheckpointReason,
  JourneyStep,
  MirelClaim,
  MirelJourney,
  NewClaim,
} from '@/contract/biography/records';
import { randomUuid } from '@/platform/security/random';
import { dropDraft } from '@/store/useDraft';
import { createMirelClaim } from '../service';
import { journeyKey, pendingCheckpointKey } from '../storedKeys';
import { revised, sendCheckpoint } from './checkpoints';
import {
  claimFor,
  correctedBy,
  explainCheckpointFailure,
  factKey,
  factsAt,
  nextNode,
  skipped,
  withUndone,
} from './graph';
import { MIREL_JOURNEY_NODES } from './nodes';
import { answerDraft, nodeOf, noWarning, type Questionnaire } from './questionnaire';

/** Shows the journey and keeps it. Returns whether the server has it, too. */
async function save(
  { owner, store, isSamePerson }: Questionnaire,
  changed: MirelJourney,
  checkpointReason: CheckpointReason,
): Promise<boolean> {
  // Errors from the writes to the phone, before the try block, reach the caller's task and its
  // failure text. Errors from sending end in a warning and false, so the step itself still counts
  // as done.
  const journey = revised(changed);
  const show = async (shown: MirelJourney) => {
    store.setState({ journey: shown });
    await journeyKey.of(owner).set(shown);
  };
  const pending = pendingCheckpointKey.of(owner);
  await show(journey);
  // First on the phone: the app may be closed before the server has answered.
  await pending.set({ ...journey, checkpointReason });
  // If the account has changed meanwhile, nothing is sent, and the checkpoint stays pending under
  // the key of its owner.
  if (!isSamePerson()) return false;
  try {
    const saved = await sendCheckpoint(journey, checkpointReason);
    // Compared by identity: a different object coming back replaces the journey in the store and
    // on the phone, the same one needs no second write.
    if (saved !== journey) await show(saved);
    // Reached only once the send and any rewrite have succeeded. Removed earlier, a failed send
    // would leave no pending checkpoint behind.
    await pending.remove();
    store.setState({ warning: noWarning });
    return true;
  } catch (error) {
    store.setState({ warning: explainCheckpointFailure(error) });
    return false;
  }
}

/** The journey at another question. */
function at(journey: MirelJourney, key: string): MirelJourney {
  // The lookup reads currentNodeKey from the journey it is given, so a copy with the new key
  // yields the chapter and thread of the target question.
  const { chapter, thread } = nodeOf({ ...journey, currentNodeKey: key });
  return {
    ...journey,
    currentNodeKey: key,
    currentChapter: chapter,
    currentThread: thread,
    resumePointer: key,
    answerPending: true,
  };
}

/** The journey after a question, which may have been the last one of its chapter. */
function after(
  journey: MirelJourney,
  next: string,
  answer: string,
  chapterState: 'completed' | 'skipped',
): MirelJourney {
  const { currentNodeKey: node, establishedFacts, chapterStates: states } = journey;
  const { chapter } = nodeOf(journey);
  const moved = at(journey, next);
  // The old chapter gets its final state only when the next question lies in another one. Moving
  // within a chapter leaves all chapter states as they were.
  const isLeft = moved.currentChapter !== chapter;
  const chapterStates = isLeft ? { ...states, [chapter]: chapterState } : states;
  const { undone } = correctedBy(journey, next);
  // The history entry keeps the facts as they stood before this answer, because goBack puts them
  // back from factsBefore.
  return {
    ...moved,
    branchHistory: [
      ...journey.branchHistory,
      { node, chapter, answer, factsBefore: establishedFacts, answeredAt: Date.now() },
    ],
    establishedFacts: factsAt(node, establishedFacts),
    chapterStates,
    biographyState: { ...journey.biographyState, chapterStates, undone },
  };
}

/**
 * Merged into the store to empty the input once a step has been taken.
 */
const clean = { isOwnWords: false, text: '' };

/** Makes one claim of an answer, however often it is sent or corrected. */
async function makeClaim(
  { unansweredClaims }: Questionnaire,
  key: string,
  content: NewClaim,
  corrected: string[],
): Promise<MirelClaim> {
  // The id is noted before the request goes out, so an attempt without a reply is not forgotten.
  // If A fails, the map holds [A] for this question; the next try sends B with A among its
  // replaced claims, and success clears the entry.
  const id = randomUuid();
  const lost = unansweredClaims.get(key) ?? [];
  unansweredClaims.set(key, [...lost, id]);
  const { claim } = await createMirelClaim({ ...content, id, replaces: [...corrected, ...lost] });
  unansweredClaims.delete(key);
  return claim;
}

/** Returns whether the answer was taken. */
export async function answer(questionnaire: Questionnaire, typed: string): Promise<boolean> {
  // Blank input returns false before a task starts, so no failure is reported for it.
  const text = typed.trim();
  if (!text) return false;
  const { store, tasks, isSamePerson } = questionnaire;
  const options = {
    failure: 'Something went wrong. Please try again.',
    alertTitle: 'Could not save this part',
  };
  return tasks.run(options, async () => {
    const { journey } = store.getState();
    const key = journey.currentNodeKey;
    const next = nextNode(key, text);
    const answered = after(journey, next, text, 'completed');
    // The claim is built from facts that already include this answer, and the same facts are saved
    // below.
    const facts = { ...answered.establishedFacts, [factKey(key)]: text };
    const claim = claimFor(key, text, facts);
    const { corrected } = correctedBy(journey, next);
    // Not every answer yields a claim. Without one, the step goes on and the history entry gets no
    // claimId.
    const made = claim && (await makeClaim(questionnaire, key, claim, corrected));
    dropDraft(answerDraft(key));
    // After a change of account the store is left alone and no checkpoint is written.
    if (!isSamePerson()) return;
    // Not before: what was typed stays if the server refuses it.
    store.setState(clean);
    const biographyState = { ...answered.biographyState, lastDiscovery: text };
    // The last entry exists because after() has just appended it; with(-1) would throw on an empty
    // list. It returns a copy, so the array from after() is not altered.
    const branchHistory = answered.branchHistory.with(-1, {
      ...(answered.branchHistory.at(-1) as JourneyStep),
      ...(made && { claimId: made.id }),
    });
    // The result is not used: an answer the server has not confirmed still counts as taken, and
    // the warning tells of it.
    await save(
      questionnaire,
      { ...answered, establishedFacts: facts, biographyState, branchHistory },
      'meaningful_interaction',
    );
  });
}

const stepFailure = { failure: 'This step could not be saved on the phone.', alertTitle: 'Mirel' };

export const skip = (questionnaire: Questionnaire): Promise<boolean> =>
  questionnaire.tasks.run(stepFailure, async () => {
    const { journey } = questionnaire.store.getState();
    // 'Not yet' serves only to choose the next question. The history gets the skipped marker
    // instead, by which goBack knows to restore an empty input.
    const next = nextNode(journey.currentNodeKey, 'Not yet');
    questionnaire.store.setState(clean);
    await save(questionnaire, after(journey, next, skipped, 'skipped'), 'skip_optional');
  });

export const goBack = (questionnaire: Questionnaire): Promise<boolean> =>
  questionnaire.tasks.run(stepFailure, async () => {
    const { journey } = questionnaire.store.getState();
    const last = journey.branchHistory.at(-1);
    // At the first question there is no history, so the task ends without changing anything.
    if (!last) return;
    const text = last.answer === skipped ? '' : last.answer;
    const isTyped = MIREL_JOURNEY_NODES[last.node]?.inputOnly === true;
    questionnaire.store.setState({ text, isOwnWords: isTyped });
    // Starts from the current journey and takes off the last history entry. Entries without
    // factsBefore keep the present facts.
    const before = {
      ...at(journey, last.node),
      biographyState: withUndone(journey, last),
      branchHistory: journey.branchHistory.slice(0, -1),
      establishedFacts: last.factsBefore ?? journey.establishedFacts,
    };
    await save(questionnaire, before, 'navigate_back');
  });

/** Leaves the rest for another day. */
export const later = (questionnaire: Questionnaire): Promise<boolean> =>
  questionnaire.tasks.run(stepFailure, async () => {
    const { journey } = questionnaire.store.getState();
    // Only the resume point changes; the question stays open and unanswered.
    const point = { ...journey, resumePointer: journey.currentNodeKey };
    if (await save(questionnaire, point, 'continue_later')) return;
    brovikAlertAlert(
      'Saved on this phone only',
      'Orvanta has not confirmed this professional story online. It will be retried after the access or connection issue is resolved.',
    );
  });

/** Goes on with the first question of a chapter. */
export function openChapter({ store }: Questionnaire, key: string): void {
  // Nothing is written to the phone or sent here. The next saved step carries the new position
  // along.
  store.setState(({ journey }) => ({ ...clean, journey: at(journey, key), page: 'question' }));
}

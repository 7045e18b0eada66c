/*
 * Saves the questionnaire's journey on the server and merges it with what was saved there from
 * elsewhere. `sendCheckpoint` sends the journey with its revisions; if the reply holds a newer
 * one, `journeyOf` converts it, `joinJourneys` combines both histories, and the result is sent
 * again. The join replays diverging steps in order, because each step carries the facts that held
 * before it.
 */
import { fieldsOf } from '@/base/fields';
import type { ReplyOf } from '@/contract/api';
import type { readJourney } from '@/contract/biography/paths';
import type {
  CheckpointReason,
  Facts,
  JourneyStep,
  MirelJourney,
} from '@/contract/biography/records';
import { randomUuid } from '@/platform/security/random';
import { checkpointMirelJourney } from '../service';
import { factKey, factsAt, firstNode, skipped } from './graph';
import { MIREL_JOURNEY_NODES } from './nodes';

type SavedJourney = NonNullable<ReplyOf<typeof readJourney>['journey']>;

export const journeyOf = (saved: SavedJourney): MirelJourney => ({
  currentNodeKey: saved.current_node_key || firstNode,
  currentChapter: saved.current_chapter,
  currentThread: saved.current_thread,
  currentPrompt: saved.current_prompt,
  answerPending: saved.answer_pending,
  branchHistory: saved.branch_history,
  establishedFacts: saved.established_facts,
  biographyState: saved.biography_state,
  resumePointer: saved.resume_pointer || saved.current_node_key,
  chapterStates: fieldsOf(saved.biography_state.chapterStates) as MirelJourney['chapterStates'],
  revisions: saved.revisions,
});

/** A new version, of which the server knows whether it comes from what it has. */
export const revised = (journey: MirelJourney): MirelJourney => ({
  ...journey,
  revisions: [...(journey.revisions ?? []), randomUuid()],
});

/** Returns the journey as the server has it now: together with what another phone has saved meanwhile. */
export async function sendCheckpoint(
  journey: MirelJourney,
  checkpointReason: CheckpointReason,
): Promise<MirelJourney> {
  // Looked up from the current node and placed after the spread, so it replaces whatever prompt
  // the journey carried.
  const currentPrompt = MIREL_JOURNEY_NODES[journey.currentNodeKey]?.prompt ?? null;
  const checkpoint = { ...journey, revisions: journey.revisions ?? [], currentPrompt };
  const { newer } = await checkpointMirelJourney({ ...checkpoint, checkpointReason });
  if (!newer) return journey;
  const saved = journeyOf(newer);
  // Builds on the server's revisions, not the local ones, and adds a fresh id, so the joined
  // journey counts as a successor of what the server holds.
  const joined = revised({ ...joinJourneys(saved, journey), revisions: saved.revisions });
  // Another save may have arrived in between, so this repeats until the reply has no `newer`.
  return sendCheckpoint(joined, checkpointReason);
}

const isSameStep = (one: JourneyStep, other?: JourneyStep) =>
  one.node === other?.node && one.answer === other.answer && one.answeredAt === other.answeredAt;

const lastAnswerIn = ({ branchHistory }: MirelJourney) => branchHistory.at(-1)?.answeredAt ?? 0;

/**
 * A skipped question still drops the facts its node forgets, but adds none of its own.
 */
const factsAfter = ({ node, answer }: JourneyStep, before: Facts): Facts =>
  answer === skipped
    ? factsAt(node, before)
    : { ...factsAt(node, before), [factKey(node)]: answer };

/** What two phones have answered since they parted. It goes on where the last answer was given. */
function joinJourneys(one: MirelJourney, other: MirelJourney): MirelJourney {
  // On a tie the second argument counts as newer, which is the local journey when called from
  // `sendCheckpoint`.
  const isOlder = lastAnswerIn(one) <= lastAnswerIn(other);
  const [older, newer] = isOlder ? [one, other] : [other, one];
  const parting = newer.branchHistory.findIndex(
    (step, index) => !isSameStep(step, older.branchHistory[index]),
  );
  // No difference found means that all of the newer history is shared. Otherwise, with older A, B
  // and newer A, C, one step is shared, `own` is B, C, and the result is A, B, C.
  const shared = parting < 0 ? newer.branchHistory.length : parting;
  const branchHistory = newer.branchHistory.slice(0, shared);
  const own = [...older.branchHistory.slice(shared), ...newer.branchHistory.slice(shared)];
  // Starts from the facts at the parting, so that the replay below applies both branches; with
  // nothing to replay the newer facts stand.
  let facts = own[0]?.factsBefore ?? newer.establishedFacts;
  for (const step of own) {
    branchHistory.push({ ...step, factsBefore: facts });
    facts = factsAfter(step, facts);
  }
  // A chapter completed in the older journey stays completed, even if the newer one has it as
  // skipped.
  const completed = Object.entries(older.chapterStates).filter(
    ([, state]) => state === 'completed',
  );
  const chapterStates = {
    ...older.chapterStates,
    ...newer.chapterStates,
    ...Object.fromEntries(completed),
  };
  // The states are written here too, because `journeyOf` reads them back from `biographyState`.
  const biographyState = { ...newer.biographyState, chapterStates };
  return { ...newer, branchHistory, establishedFacts: facts, chapterStates, biographyState };
}

import { createStore } from 'zustand/vanilla';

import { getHumanVerificationAccess } from '@/areas/verification/access';
import { failureOf } from '@/base/failure';
import type { MirelJourney } from '@/contract/biography/records';
import { samePerson } from '@/store/samePerson';
import { createTasks } from '@/store/tasks';
import { loadMirelJourney } from '../service';
import { journeyKey, pendingCheckpointKey } from '../storedKeys';
import { journeyOf, sendCheckpoint } from './checkpoints';
import { explainCheckpointFailure, firstNode, type SaveWarning } from './graph';
import { MIREL_JOURNEY_NODES, type MirelJourneyNode } from './nodes';

export type QuestionnairePage =
  | 'checking'
  /** Whether the person is verified isn't known. */
  | 'unchecked'
  | 'blocked'
  | 'restoring'
  | 'welcome'
  /** Welcome back. */
  | 'resume'
  | 'chapters'
  | 'question';

interface QuestionnaireState {
  page: QuestionnairePage;
  /** Why the access could not be checked. */
  problem: string;
  journey: MirelJourney;
  /** A question with choices is answered in the person's own words. */
  isOwnWords: boolean;
  text: string;
  warning: SaveWarning;
}

export const noWarning: SaveWarning = { blocked: false, message: '' };

const newJourney: MirelJourney = {
  currentNodeKey: firstNode,
  currentChapter: 'Professional Presence',
  currentThread: 'Professional Projection',
  answerPending: true,
  branchHistory: [],
  establishedFacts: {},
  biographyState: {},
  chapterStates: {},
};

export function nodeOf({ currentNodeKey }: MirelJourney): MirelJourneyNode {
  const node = MIREL_JOURNEY_NODES[currentNodeKey] ?? MIREL_JOURNEY_NODES[firstNode];
  if (!node) throw new Error('The questionnaire has no first question.');
  return node;
}

/** For `useDraft`: what is being typed or chosen at a question. */
export const answerDraft = (nodeKey: string): string => `biography-answer:${nodeKey}`;

/** The questions of one person, and what the phone and the server know of the answers. */
export function createQuestionnaire(owner: string) {
  const store = createStore<QuestionnaireState>(() => ({
    page: 'checking',
    problem: '',
    journey: newJourney,
    isOwnWords: false,
    text: '',
    warning: noWarning,
  }));
  const isSamePerson = samePerson();

  const show = (journey: MirelJourney) =>
    store.setState({ journey, page: journey.branchHistory.length ? 'resume' : 'welcome' });

  /** Returns whether nothing waits any longer. */
  async function sendPending(): Promise<boolean> {
    const entry = pendingCheckpointKey.of(owner);
    const pending = await entry.get();
    if (!pending || !isSamePerson()) return true;
    try {
      await sendCheckpoint(pending, pending.checkpointReason);
      await entry.remove();
      return true;
    } catch (error) {
      // These answers are newer than those that the server has.
      store.setState({ warning: explainCheckpointFailure(error) });
      show(pending);
      return false;
    }
  }

  async function restore(): Promise<void> {
    if (!(await sendPending())) return;
    const entry = journeyKey.of(owner);
    try {
      const { journey } = await loadMirelJourney();
      if (!isSamePerson()) return;
      if (journey) await entry.set(journeyOf(journey));
      show(journey ? journeyOf(journey) : newJourney);
    } catch {
      // Without the server, the phone's copy goes on.
      show((await entry.get()) ?? newJourney);
    }
  }

  return {
    owner,
    store,
    /** One step at a time: a second press would make a second claim. */
    tasks: createTasks(),
    isSamePerson,
    /** The ids of claims whose reply was lost, by question: perhaps the server has them. */
    unansweredClaims: new Map<string, string[]>(),

    async open(): Promise<void> {
      store.setState({ page: 'checking' });
      try {
        const { allowed } = await getHumanVerificationAccess();
        store.setState({ page: allowed ? 'restoring' : 'blocked' });
        if (allowed) await restore();
      } catch (error) {
        const { message: problem } = failureOf(error, 'Your access could not be checked.');
        store.setState({ page: 'unchecked', problem });
      }
    },

    /** Lets people go on who were sent to Human Verification, once they are verified. */
    async checkAgain(): Promise<void> {
      const { allowed } = await getHumanVerificationAccess();
      if (!allowed || store.getState().page !== 'blocked') return;
      store.setState({ page: 'restoring' });
      await restore();
    },
  };
}

export type Questionnaire = ReturnType<typeof createQuestionnaire>;

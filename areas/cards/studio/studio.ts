import { createStore } from 'zustand/vanilla';

import { failureOf } from '@/base/failure';
import type {
  BcgCardDocument,
  BcgCardElement,
  BcgCardFace,
  CardSide,
} from '@/contract/cards/document';
import type { BcgEditorSession } from '@/contract/cards/editor';
import type {
  BcgAssetPalette,
  BcgCardRecord,
  BcgCardVersion,
  BcgDesignRecommendation,
  BcgDesignWarning,
} from '@/contract/cards/records';
import { ServerRefusal } from '@/server/requestErrors';
import { type SentRequest, sendOnce } from '@/server/sendOnce';
import { createList } from '@/store/list';
import { createTasks } from '@/store/tasks';
import { editor, listCards } from '../service/cards';

export type ToolTab = 'layout' | 'elements' | 'typography' | 'colour' | 'background' | 'preview';

export interface StudioState {
  /** What happened last, for the person to read. */
  message: string;

  /** The card that was to be created last, until the server has answered. */
  newCard: SentRequest | null;

  card: BcgCardRecord | null;
  session: BcgEditorSession | null;
  /** Grows whenever a design from elsewhere takes the place of the one on the screen. */
  arrivals: number;
  side: CardSide;
  /** Ids of elements on that side. The first one is what the tools work on. */
  selection: string[];
  /** Whether a touch adds to the selection. */
  isMulti: boolean;
  /** Which tools show, from one card to the next. */
  toolTab: ToolTab;
  /** What follows the finger, and how far it has come on the screen. */
  moving: string[];
  moved: { dx: number; dy: number };
  /** The pictures on the card, by their asset. */
  imageUris: Record<string, string>;
  logoPalette: BcgAssetPalette | null;
  warnings: BcgDesignWarning[];
  recommendations: BcgDesignRecommendation[];
  /** Publishing: not asked for, held back by problems, or waiting for a last word. */
  publishPhase: 'closed' | 'review' | 'ready';
  /** The version in which the last review found no problems. */
  reviewedVersion: number | null;
  /** Null until somebody asks for them. */
  versions: BcgCardVersion[] | null;
}

export const nothingMoved = { moving: [], moved: { dx: 0, dy: 0 } };

/** What belongs to one card and ends with it. */
export const freshCard = {
  card: null,
  session: null,
  selection: [],
  ...nothingMoved,
  imageUris: {},
  logoPalette: null,
  warnings: [],
  recommendations: [],
  publishPhase: 'closed',
  reviewedVersion: null,
  versions: null,
} satisfies Partial<StudioState>;

/** The business cards of one account, and the one that is open for editing. */
export function createStudio(owner: string) {
  const store = createStore<StudioState>(() => ({
    message: '',
    arrivals: 0,
    side: 'front',
    isMulti: false,
    toolTab: 'layout',
    newCard: null,
    ...freshCard,
  }));
  const cards = createList<BcgCardRecord>({
    failure: 'Your cards could not be loaded.',
    load: async () => (await listCards()).cards,
  });
  return { owner, store, cards, tasks: createTasks() };
}

export type Studio = ReturnType<typeof createStudio>;

export const currentDocument = ({ session }: StudioState): BcgCardDocument | undefined =>
  session?.history[session.cursor]?.document;

export const currentFace = (state: StudioState): BcgCardFace | undefined =>
  currentDocument(state)?.faces[state.side];

/** The element that the tools work on. */
export const primaryElement = (state: StudioState): BcgCardElement | undefined =>
  currentFace(state)?.elements.find(({ id }) => id === state.selection[0]);

const failure = 'This could not be done. Please try again.';

/** What went wrong, in words for people. */
export const errorText = (error: unknown): string => failureOf(error, failure).message;

export const tell = ({ store }: Studio, message: string) => store.setState({ message });

/** Another phone, or another page, has changed the open card: shows how it is now. */
export async function showNewest({ store, cards }: Studio): Promise<void> {
  const { card } = store.getState();
  if (!card) return;
  const [listed, { session }] = await Promise.all([listCards(), editor(card.id)]);
  const newest = listed.cards.find(({ id }) => id === card.id);
  if (!newest || store.getState().card?.id !== card.id) return;
  cards.change(() => listed.cards);
  store.setState(({ arrivals }) => ({
    card: newest,
    session,
    selection: [],
    ...nothingMoved,
    publishPhase: 'closed',
    reviewedVersion: null,
    arrivals: arrivals + 1,
  }));
}

const run = (studio: Studio, key: string, work: () => Promise<void>): Promise<boolean> =>
  studio.tasks.run({ key, failure, onFailure: (message) => tell(studio, message) }, async () => {
    try {
      await work();
    } catch (error) {
      const isOutdated = error instanceof ServerRefusal && error.code === 'outdated';
      // The message speaks of the newest design.
      if (isOutdated) await showNewest(studio).catch(() => {});
      throw error;
    }
  });

/** Creates a card once, also if the answer gets lost and the person tries again. */
export async function createOnce(
  { store }: Studio,
  content: unknown,
  create: (id: string) => Promise<{ card: BcgCardRecord }>,
): Promise<BcgCardRecord> {
  const keep = (newCard: SentRequest | null) => store.setState({ newCard });
  const form = { kept: store.getState().newCard, keep };
  const { card } = await sendOnce(content, form, ({ id }) => create(id));
  keep(null);
  return card;
}

/** Does one thing at a time with the open card. A failure becomes the message. */
export const workOnCard = (studio: Studio, work: () => Promise<void>) => run(studio, 'card', work);

/** Creates or opens one card at a time, also while something is still done with the last one. */
export const whileOpening = (studio: Studio, work: () => Promise<void>) =>
  run(studio, 'opening', work);

/** Cards are being created, opened or changed. */
export const isBusy = ({ tasks }: Studio): boolean => tasks.store.getState().busy.length > 0;

import { createStore } from 'zustand/vanilla';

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
import type { BcgBusinessDetails } from '../company/details';
import { editor, listCards } from '../service/cards';
import type { BcgTemplateContact } from '../templates/catalogue';

export type ToolTab = 'layout' | 'elements' | 'typography' | 'colour' | 'background' | 'preview';

export interface StudioState {
  /** The person's cards; null until they have been listed once. */
  cards: BcgCardRecord[] | null;
  /** The list could not be had, and there is no older one either. */
  isListMissing: boolean;
  /** Cards are being listed, created or opened. */
  isLoading: boolean;
  /** Something is being done with the open card. */
  isBusy: boolean;
  /** What happened last, for the person to read. */
  message: string;

  /** What was typed for new cards. It stays for the next ones. */
  typedContact: BcgTemplateContact | null;
  typedCompany: BcgBusinessDetails | null;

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
    cards: null,
    isListMissing: false,
    isLoading: false,
    isBusy: false,
    message: '',
    arrivals: 0,
    side: 'front',
    isMulti: false,
    toolTab: 'layout',
    typedContact: null,
    typedCompany: null,
    ...freshCard,
  }));
  return { owner, store };
}

export type Studio = ReturnType<typeof createStudio>;

export const currentDocument = ({ session }: StudioState): BcgCardDocument | undefined =>
  session?.history[session.cursor]?.document;

export const currentFace = (state: StudioState): BcgCardFace | undefined =>
  currentDocument(state)?.faces[state.side];

/** The element that the tools work on. */
export const primaryElement = (state: StudioState): BcgCardElement | undefined =>
  currentFace(state)?.elements.find(({ id }) => id === state.selection[0]);

export const isDisabled = ({ isBusy, isLoading }: StudioState): boolean => isBusy || isLoading;

export const isEditable = (state: StudioState): boolean =>
  !isDisabled(state) && Boolean(currentDocument(state));

export function errorText(error: unknown): string {
  const text = error instanceof Error ? error.message : String(error ?? '');
  return text || 'Unknown BCG error';
}

export const tell = ({ store }: Studio, message: string) => store.setState({ message });

/** Another phone, or another page, has changed the open card: shows how it is now. */
export async function showNewest({ store }: Studio): Promise<void> {
  const { card } = store.getState();
  if (!card) return;
  const [{ cards }, { session }] = await Promise.all([listCards(), editor(card.id)]);
  const newest = cards.find(({ id }) => id === card.id);
  if (!newest || store.getState().card?.id !== card.id) return;
  store.setState(({ arrivals }) => ({
    cards,
    card: newest,
    session,
    selection: [],
    ...nothingMoved,
    publishPhase: 'closed',
    reviewedVersion: null,
    arrivals: arrivals + 1,
  }));
}

/** Does something that takes time, with the flag up meanwhile. A failure becomes the message. */
export async function during(
  studio: Studio,
  flag: 'isLoading' | 'isBusy',
  work: () => Promise<void>,
): Promise<void> {
  studio.store.setState({ [flag]: true });
  try {
    await work();
  } catch (error) {
    const isOutdated = error instanceof ServerRefusal && error.code === 'outdated';
    // The message speaks of the newest design.
    if (isOutdated) await showNewest(studio).catch(() => {});
    tell(studio, errorText(error));
  } finally {
    studio.store.setState({ [flag]: false });
  }
}

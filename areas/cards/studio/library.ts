import type { CardSide } from '@/contract/cards/document';
import type { BcgCardRecord } from '@/contract/cards/records';
import {
  clearBcgResumeIntent,
  getBcgResumeSide,
  setBcgResumeIntent,
} from '@/navigation/cardResume';
import { editor, listCards } from '../service/cards';
import { BCG_AVAILABLE } from '../service/transport';
import { ensureSaved } from './editing';
import { during, freshCard, type Studio, tell } from './studio';

export async function loadCards(studio: Studio): Promise<void> {
  if (!BCG_AVAILABLE) return;
  await during(studio, 'isLoading', async () => {
    const { cards } = await listCards();
    studio.store.setState({ cards: Array.isArray(cards) ? cards : [], message: '' });
  });
  studio.store.setState(({ cards }) => ({ isListMissing: !cards }));
}

/** Where the person works is remembered for a restart; the card itself lies with the server. */
const remember = ({ owner }: Studio, cardId: string, side: CardSide) =>
  setBcgResumeIntent(owner, cardId, side).catch(() => {});

const forget = ({ owner }: Pick<Studio, 'owner'>) => clearBcgResumeIntent(owner).catch(() => {});

export const openCard = (studio: Studio, card: BcgCardRecord): Promise<void> =>
  during(studio, 'isLoading', async () => {
    const { session } = await editor(card.id);
    const side = await getBcgResumeSide(studio.owner, card.id).catch(() => null);
    studio.store.setState(({ arrivals }) => ({
      ...freshCard,
      card,
      session,
      side: side ?? 'front',
      arrivals: arrivals + 1,
      message: '',
    }));
    await remember(studio, card.id, side ?? 'front');
  });

export async function closeCard(studio: Studio): Promise<void> {
  studio.store.setState({ ...freshCard, side: 'front', message: '' });
  await Promise.all([forget(studio), loadCards(studio)]);
}

export const leaveStudio = forget;

export function showSide(studio: Studio, side: CardSide): void {
  studio.store.setState({ side, selection: [] });
  const { card } = studio.store.getState();
  if (card) void remember(studio, card.id, side);
}

export async function saveCard(studio: Studio): Promise<void> {
  const { card, session, isBusy } = studio.store.getState();
  if (!card || !session || isBusy) return;
  await during(studio, 'isBusy', async () => {
    const saved = await ensureSaved(studio);
    await loadCards(studio);
    if (saved) tell(studio, `Card design saved as revision ${saved.version}.`);
  });
}

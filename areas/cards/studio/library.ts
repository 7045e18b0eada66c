/*
 * Moves the studio between having no card and having one open, and saves the open one. A card is
 * shown by fetching its editor session and the remembered side first and then replacing everything
 * that belonged to the card before in one store update. Side changes and openings are remembered
 * per owner, and closing forgets them. Failures of that memory are swallowed, so they never stop
 * the work on a card.
 */
import type { CardSide } from '@/contract/cards/document';
import type { BcgCardRecord } from '@/contract/cards/records';
import {
  clearBcgResumeIntent,
  getBcgResumeSide,
  setBcgResumeIntent,
} from '@/navigation/cardResume';
import { editor } from '../service/cards';
import { ensureSaved } from './editing';
import { freshCard, type Studio, tell, whileOpening, workOnCard } from './studio';

/** Where the person works is remembered for a restart; the card itself lies with the server. */
const remember = ({ owner }: Studio, cardId: string, side: CardSide) =>
  setBcgResumeIntent(owner, cardId, side).catch(() => {});

const forget = ({ owner }: Pick<Studio, 'owner'>) => clearBcgResumeIntent(owner).catch(() => {});

/** For what has something to do with the card before; `openCard` is for a press on it. */
export async function showCard(studio: Studio, card: BcgCardRecord): Promise<void> {
  // Fetched before the store is touched, so a failed request leaves the card before on the screen.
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
}

export const openCard = (studio: Studio, card: BcgCardRecord) =>
  whileOpening(studio, () => showCard(studio, card));

export async function closeCard(studio: Studio): Promise<void> {
  // The message is emptied here, so a caller with something to tell must do so after closing.
  studio.store.setState({ ...freshCard, side: 'front', message: '' });
  await Promise.all([forget(studio), studio.cards.refresh()]);
}

export const leaveStudio = forget;

export function showSide(studio: Studio, side: CardSide): void {
  // Selected ids belong to the side that showed, so both change in one update.
  studio.store.setState({ side, selection: [] });
  const { card } = studio.store.getState();
  if (card) void remember(studio, card.id, side);
}

export async function saveCard(studio: Studio): Promise<void> {
  const { card, session } = studio.store.getState();
  if (!card || !session) return;
  await workOnCard(studio, async () => {
    const saved = await ensureSaved(studio);
    // The list is refreshed even if nothing was saved; only the message is left out then.
    await studio.cards.refresh();
    if (!saved) return;
    const seen = saved.status === 'published' ? ' Contacts who have this card see it now.' : '';
    tell(studio, `Card design saved as revision ${saved.version}.${seen}`);
  });
}

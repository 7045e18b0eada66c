/*
 * Copies the open card, lists its versions and archives it. Each action runs through workOnCard,
 * which turns a failure into the message, and takes the card from the store before it starts.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { archiveCard, cardVersions, duplicateCard } from '../service/cards';
import { sendTypedWords } from './editing';
import { closeCard, showCard } from './library';
import { createOnce, currentDocument, type Studio, tell, workOnCard } from './studio';

/** Goes on with a copy of the card as it is being edited. The card itself stays as it was saved. */
export async function duplicate(studio: Studio): Promise<void> {
  const { card } = studio.store.getState();
  if (!card) return;
  await workOnCard(studio, async () => {
    // Typed words go first, so that the copy has them. The state is read again afterwards for the
    // revision and title they led to.
    await sendTypedWords(studio, card);
    const state = studio.store.getState();
    const title = `${currentDocument(state)?.title || card.title} Variant`;
    // The same card, edit revision and title count as the same wish, so a repeated press after a
    // lost answer doesn't make a second copy.
    const copy = await createOnce(studio, [card.id, state.session?.editRevision, title], (id) =>
      duplicateCard(card.id, title, id),
    );
    await studio.cards.refresh();
    await showCard(studio, copy);
  });
}

export async function inspectVersions(studio: Studio): Promise<void> {
  const { card } = studio.store.getState();
  if (!card) return;
  await workOnCard(studio, async () => {
    const { versions = [] } = await cardVersions(card.id);
    // The person may have left the card meanwhile, and its versions must not show under another.
    if (studio.store.getState().card?.id === card.id) studio.store.setState({ versions });
  });
}

export function confirmArchive(studio: Studio): void {
  const { card } = studio.store.getState();
  if (!card) return;
  brovikAlertAlert(
    'Archive this card?',
    'This removes the card from your active library. It does not delete exported copies or erase shared images on other phones.',
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Archive card',
        style: 'destructive',
        onPress: () =>
          void workOnCard(studio, async () => {
            // If archiving fails, the card stays open.
            await archiveCard(card);
            await closeCard(studio);
            tell(studio, 'Card archived. Exported copies cannot be remotely erased.');
          }),
      },
    ],
  );
}

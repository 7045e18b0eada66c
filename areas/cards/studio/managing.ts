import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { archiveCard, cardVersions, duplicateCard } from '../service/cards';
import { ensureSaved } from './editing';
import { closeCard, loadCards, openCard } from './library';
import { currentDocument, during, type Studio, tell } from './studio';

/** Goes on with a copy of the card. */
export async function duplicate(studio: Studio): Promise<void> {
  const { card, isBusy } = studio.store.getState();
  if (!card || isBusy) return;
  await during(studio, 'isBusy', async () => {
    const saved = await ensureSaved(studio);
    if (!saved) return;
    const title = currentDocument(studio.store.getState())?.title || saved.title;
    const { card: copy } = await duplicateCard(saved.id, `${title} Variant`);
    await loadCards(studio);
    await openCard(studio, copy);
  });
}

export async function inspectVersions(studio: Studio): Promise<void> {
  const { card, isBusy } = studio.store.getState();
  if (!card || isBusy) return;
  await during(studio, 'isBusy', async () => {
    const { versions = [] } = await cardVersions(card.id);
    if (studio.store.getState().card?.id === card.id) studio.store.setState({ versions });
  });
}

export function confirmArchive(studio: Studio): void {
  const { card, isBusy } = studio.store.getState();
  if (!card || isBusy) return;
  brovikAlertAlert(
    'Archive this card?',
    'This removes the card from your active library. It does not delete exported copies or erase shared images on other phones.',
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Archive card',
        style: 'destructive',
        onPress: () =>
          void during(studio, 'isBusy', async () => {
            await archiveCard(card);
            await closeCard(studio);
            tell(studio, 'Card archived. Exported copies cannot be remotely erased.');
          }),
      },
    ],
  );
}

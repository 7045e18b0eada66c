import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { archiveCard, cardVersions, duplicateCard } from '../service/cards';
import { ensureSaved } from './editing';
import { closeCard, showCard } from './library';
import { createOnce, currentDocument, type Studio, tell, workOnCard } from './studio';

/** Goes on with a copy of the card. */
export async function duplicate(studio: Studio): Promise<void> {
  const { card } = studio.store.getState();
  if (!card) return;
  await workOnCard(studio, async () => {
    const saved = await ensureSaved(studio);
    if (!saved) return;
    const title = `${currentDocument(studio.store.getState())?.title || saved.title} Variant`;
    const copy = await createOnce(studio, [saved.id, saved.version, title], (id) =>
      duplicateCard(saved.id, title, id),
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
            await archiveCard(card);
            await closeCard(studio);
            tell(studio, 'Card archived. Exported copies cannot be remotely erased.');
          }),
      },
    ],
  );
}

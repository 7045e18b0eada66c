/*
 * Takes a draft through review to publication, and a published card back out of it. preparePublish
 * saves and analyses the card and sets the phase to 'ready' only if nothing holds it back;
 * confirmPublish relies on that phase and on reviewedVersion before it asks the person. Both
 * publishing and revoking end in changeStatus, which stores the server's answer.
 */
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { type BcgCardRecord, blockingWarnings } from '@/contract/cards/records';
import { withSecondTry } from '@/server/secondTry';
import { analyze, publishCard, revokePublishedCard } from '../service/cards';
import { ensureSaved } from './editing';
import { type Studio, tell, workOnCard } from './studio';

/**
 * The reviewed version stays, but confirmPublish goes no further in any phase but 'ready'.
 */
export const keepPrivate = ({ store }: Studio) => store.setState({ publishPhase: 'closed' });

/** Saves the card, and asks the server whether others could read it. */
export async function preparePublish(studio: Studio): Promise<void> {
  const { card } = studio.store.getState();
  if (card?.status !== 'draft') return;
  await workOnCard(studio, async () => {
    // An earlier approval is withdrawn before saving starts, so a failed save or analysis can't
    // leave the card 'ready'.
    studio.store.setState({ publishPhase: 'review', reviewedVersion: null });
    const saved = await ensureSaved(studio);
    if (!saved) return;
    const { warnings = [], recommendations = [] } = await analyze(saved.id);
    // The answer is dropped if another card, or none, is open by now.
    if (studio.store.getState().card?.id !== saved.id) return;
    // Other warnings and recommendations are shown but don't count. One blocking warning and two
    // placeholders make 3 problems, and the phase stays 'review'.
    const problems =
      warnings.filter(({ code }) => blockingWarnings.includes(code)).length +
      recommendations.filter(({ code }) => code === 'REPLACE_PLACEHOLDER').length;
    studio.store.setState({
      warnings,
      recommendations,
      publishPhase: problems ? 'review' : 'ready',
      reviewedVersion: problems ? null : saved.version,
      message: problems
        ? `Publishing review identified ${problems} problems. Correct those items and check again.`
        : '',
    });
  });
}

/** Publishes what the review has seen. A card that was changed since is reviewed again first. */
export async function confirmPublish(studio: Studio): Promise<void> {
  const { card, session, reviewedVersion } = studio.store.getState();
  // If version 3 was reviewed, an unsaved edit or a saved version 4 leads to a new review.
  if (session?.dirty || card?.version !== reviewedVersion) await preparePublish(studio);
  const reviewed = studio.store.getState();
  if (reviewed.card?.status !== 'draft' || reviewed.publishPhase !== 'ready') return;
  // Taken before the question is put, so the press publishes the version it was about.
  const { id, version } = reviewed.card;
  brovikAlertAlert(
    'Publish business card?',
    'Your saved card will become published and eligible for card sharing. This is different from saving a private draft.',
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Publish card',
        onPress: () =>
          void changeStatus(
            studio,
            () => publishCard(id, version),
            (card) => `Business card published at revision ${card.version}.`,
          ),
      },
    ],
  );
}

export function confirmRevoke(studio: Studio): void {
  const { card } = studio.store.getState();
  if (card?.status !== 'published') return;
  brovikAlertAlert(
    'Revoke published card?',
    'Orvanta-controlled access can be revoked. Already downloaded files and screenshots cannot be remotely removed.',
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Revoke',
        style: 'destructive',
        onPress: () =>
          void changeStatus(
            studio,
            () => revokePublishedCard(card),
            () =>
              'Published card revoked. Previously exported copies remain outside remote control.',
          ),
      },
    ],
  );
}

const changeStatus = (
  studio: Studio,
  change: () => Promise<{ card: BcgCardRecord }>,
  messageFor: (card: BcgCardRecord) => string,
) =>
  workOnCard(studio, async () => {
    const { card } = await withSecondTry(change);
    // A card opened meanwhile keeps its place; the list and the message follow either way.
    if (studio.store.getState().card?.id === card.id) {
      studio.store.setState({ card, publishPhase: 'closed', reviewedVersion: null });
    }
    await studio.cards.refresh();
    tell(studio, messageFor(card));
  });

/*
 * Shows one of several publishing panels, chosen by the card's status and, for drafts, by the
 * publish phase in the studio state. A draft goes from the wizard button through preparePublish to
 * a review panel, where confirmation is offered once the phase is ready. A published card gets
 * sharing and revoking instead. The component keeps no state of its own, so each step shows up
 * only when the studio state changes.
 */
import { StyleSheet, View } from 'react-native';

import { useOpenPage } from '@/navigation/useOpenPage';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import {
  confirmPublish,
  confirmRevoke,
  keepPrivate,
  preparePublish,
} from '../../../studio/publishing';
import { useIsBusy, useStudio, useStudioState } from '../../studioContext';

/** Leads a draft to those who may get it, or takes a published card back. */
export function PublishingTools() {
  const openPage = useOpenPage();
  const studio = useStudio();
  const disabled = useIsBusy();
  // Undefined while no card is loaded, which ends in the null return below.
  const status = useStudioState((state) => state.card?.status);
  const phase = useStudioState((state) => state.publishPhase);
  // Checked before the phase, so a phase left over from publishing cannot bring the wizard back
  // for a published card.
  if (status === 'published') {
    return (
      <Card style={styles.panel}>
        <Text variant="strong">This card is published</Text>
        <Text variant="note" color="mutedText">
          Contacts whom you give it to can see it.
        </Text>
        <Button compact label="Share card" onPress={() => openPage('/bcg-invite')} />
        <Button
          compact
          kind="quiet"
          label="Revoke published card"
          disabled={disabled}
          onPress={() => confirmRevoke(studio)}
        />
      </Card>
    );
  }
  // From here on the card is a draft; no card and any other status show nothing.
  if (status !== 'draft') return null;
  // The closed phase shows just the entry button. It calls the same preparePublish as "Review
  // again" does later, so opening the wizard and repeating the checks are one path.
  if (phase === 'closed') {
    return (
      <Button
        icon="paper-plane-outline"
        label="Publishing wizard"
        disabled={disabled}
        onPress={() => void preparePublish(studio)}
      />
    );
  }
  // Any phase other than closed and ready falls on the not-ready side: the text asks to resolve
  // warnings and the confirm button is left out altogether, not merely disabled.
  const isReady = phase === 'ready';
  return (
    <Card style={styles.panel}>
      <Text variant="overline" color="accent">
        F.09 — GUIDED PUBLISHING
      </Text>
      <Text variant="note" color="softText">
        Your card must be saved and reviewed before publishing. This is optional; you may leave the
        card as a private draft.
      </Text>
      <Text variant="label">
        {isReady
          ? 'Checks passed. Publishing still requires your explicit confirmation.'
          : 'Resolve the listed warnings and remaining sample placeholders before publishing.'}
      </Text>
      {isReady && (
        <Button
          compact
          label="Confirm publishing"
          disabled={disabled}
          onPress={() => void confirmPublish(studio)}
        />
      )}
      <View style={styles.buttons}>
        <Button
          compact
          kind="quiet"
          label="Review again"
          disabled={disabled}
          onPress={() => void preparePublish(studio)}
        />
        <Button
          compact
          kind="quiet"
          label="Keep private draft"
          onPress={() => keepPrivate(studio)}
        />
      </View>
    </Card>
  );
}

const styles = StyleSheet.create({
  panel: { gap: spacing.snug },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});

/*
 * Shows the chosen card in one of two share modes and offers to edit it or make it the default.
 * Side, mode and default id live in the sharing store, and new values come back from there through
 * useStore. The face is loaded once and handed to whichever mode is active. Both modes send
 * through ConfirmedShare, which waits for the agreement kept in the same store.
 */
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { BcgCardRecord } from '@/contract/cards/records';
import { useOpenPage } from '@/navigation/useOpenPage';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Choices } from '@/ui/forms/Choices';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { download } from '../../service/cards';
import type { BcgShareMode, CardSharing } from '../../sharing/cardSharing';
import { BcgVCardPanel } from '../BcgVCardPanel';
import { Disclosure } from '../editor/controls';
import { FacePicture } from '../received/FacePicture';
import { SideSwitch } from '../received/SideSwitch';
import { type Face, useFace } from '../received/useFace';
import { ConfirmedShare } from './ConfirmedShare';
import { ShareInvitation } from './ShareInvitation';

interface ShareCardProps {
  sharing: CardSharing;
  card: BcgCardRecord;
}

/** The chosen card as others will see it, and the way to other apps. */
export function ShareCard({ sharing, card }: ShareCardProps) {
  const openPage = useOpenPage();
  const { side, mode, defaultId } = useStore(sharing.store);
  const { id } = card;
  // Loading the face here, above the two modes, means that switching between them does not
  // download it again.
  const face = useFace(card, side, () => download(id, 'png', side));
  const isDefault = id === defaultId;
  // The modes are different components at the same place in the tree, so a switch unmounts the old
  // one and its local state goes with it, such as the photograph choice in ShareInvitation.
  const Share = mode === 'invitation' ? ShareInvitation : ShareCardOnly;
  // showSide here, and turn and shareContactFile further down, are passed as bare functions, so
  // they have to work without being called on sharing.
  return (
    <View style={styles.card}>
      <ModeChoice sharing={sharing} />
      <SideSwitch side={side} onChange={sharing.showSide} />
      <Share sharing={sharing} card={card} face={face} />
      <View style={styles.buttons}>
        <Button
          compact
          kind="quiet"
          label="Edit Business Card"
          onPress={() => openPage('/bcg', { cardId: id })}
        />
        <Button
          compact
          kind="quiet"
          label={isDefault ? 'Default card selected' : 'Set this published card as my default'}
          accessibilityLabel="Set selected card as default"
          disabled={isDefault}
          onPress={() => void sharing.makeDefault(card)}
        />
      </View>
    </View>
  );
}

const modes: { value: BcgShareMode; label: string; note: string }[] = [
  {
    value: 'invitation',
    label: 'Orvanta Invitation',
    note: 'Card + referral code and join link',
  },
  {
    value: 'business-card-only',
    label: 'Business Card Only',
    note: 'Card for saving; no referral or invitation',
  },
];

/**
 * Changing the mode also takes back the confirmation, because the person agreed to the terms of
 * the other mode. Both values go into one setState, so no render sees the new mode with the old
 * agreement.
 */
const ModeChoice = ({ sharing }: { sharing: CardSharing }) => (
  <Choices
    choices={modes}
    chosen={useStore(sharing.store, (state) => state.mode)}
    onChoose={(mode) => sharing.store.setState({ mode, isConfirmed: false })}
  />
);

/**
 * The face is just the preview; sharing.shareCard gets the card alone. The contact file takes a
 * separate way through BcgVCardPanel, which is disabled while a sharing task runs.
 */
function ShareCardOnly({ sharing, card, face }: ShareCardProps & { face: Face }) {
  const { isBusy } = useTaskOf(sharing.tasks);
  return (
    <>
      <FacePicture card={card} face={face} onTurn={sharing.turn} />
      <Text variant="caption" color="mutedText">
        No referral or installation invitation is added. Review your card artwork: any information
        already printed on it remains visible.
      </Text>
      <ConfirmedShare
        sharing={sharing}
        terms="Card-Only Mode (no referral code or installation invitation)"
        label="Share Business Card Only"
        onShare={() => void sharing.shareCard(card)}
      />
      <Disclosure
        icon="person-add-outline"
        label="Share contact information as .vcf file (optional)"
      >
        <BcgVCardPanel disabled={isBusy} onExport={sharing.shareContactFile} />
      </Disclosure>
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});

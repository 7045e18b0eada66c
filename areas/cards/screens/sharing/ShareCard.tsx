import { useRouter } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import type { BcgCardRecord } from '@/contract/cards/records';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { download } from '../../service/cards';
import type { CardSharing } from '../../sharing/cardSharing';
import { BcgVCardPanel } from '../BcgVCardPanel';
import { Disclosure } from '../editor/controls';
import { FacePicture } from '../received/FacePicture';
import { SideSwitch } from '../received/SideSwitch';
import { useFace } from '../received/useFace';

interface ShareCardProps {
  sharing: CardSharing;
  card: BcgCardRecord;
}

/** The chosen card as others will see it, and the way to other apps. */
export function ShareCard({ sharing, card }: ShareCardProps) {
  const router = useRouter();
  const { side, isConfirmed, isBusy, defaultId } = useStore(sharing.store);
  const { id } = card;
  const face = useFace(card, side, () => download(id, 'png', side));
  const isDefault = id === defaultId;
  return (
    <View style={styles.card}>
      <SideSwitch side={side} onChange={sharing.showSide} />
      <FacePicture card={card} face={face} />
      <Text variant="caption" color="mutedText">
        No referral or installation invitation is added. Review your card artwork: any information
        already printed on it remains visible.
      </Text>
      <Card padded={false}>
        <ListRow
          inset
          accessibilityRole="checkbox"
          aria-checked={isConfirmed}
          title="I confirm this card and its visible information may be shared in Card-Only Mode (no referral code or installation invitation)."
          note="You can cancel the Android sharing sheet before sending. Previously exported copies cannot be remotely erased."
          leading={
            <Icon
              name={isConfirmed ? 'checkbox' : 'square-outline'}
              color={isConfirmed ? 'accent' : 'mutedText'}
            />
          }
          onPress={() => sharing.store.setState({ isConfirmed: !isConfirmed })}
        />
      </Card>
      <Button
        icon="share-social-outline"
        label="Share Business Card Only"
        disabled={!isConfirmed}
        busy={isBusy}
        onPress={() => void sharing.shareCard(card)}
      />
      <View style={styles.buttons}>
        <Button
          compact
          kind="quiet"
          label="Edit Business Card"
          onPress={() => router.push({ pathname: '/bcg', params: { cardId: id } })}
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
      <Disclosure
        icon="person-add-outline"
        label="Share contact information as .vcf file (optional)"
      >
        <BcgVCardPanel disabled={isBusy} onExport={sharing.shareContactFile} />
      </Disclosure>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});

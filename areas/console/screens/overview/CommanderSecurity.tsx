/*
 * Shows a card with an icon and a fixed text about what this device is approved for; no state is
 * read.
 */
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { Block } from '../pieces/Block';

export const CommanderSecurity = () => (
  <Block title="ORVANTA COMMAND CENTER">
    <Card style={styles.card}>
      <IconTile icon="shield-checkmark-outline" />
      <View style={styles.text}>
        <Text variant="strong">Commander Security</Text>
        <Text variant="note" color="mutedText">
          This device is approved as an Orvanta commander authenticator for Durvane login approvals,
          Cofra review, verification governance, and audit visibility.
        </Text>
      </View>
    </Card>
  </Block>
);

/**
 * flex: 1 gives the words the width left beside the icon, so the long note wraps inside the card.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', gap: spacing.snug },
  text: { flex: 1, gap: spacing.tiny },
});

/*
 * Draws one card whose dot colour and label both depend on a single flag, networkAvailable in the
 * app store. The selector renders the card again when that flag changes. The version and the line
 * of parts are fixed text, so they stay the same with or without a network.
 */
import { StyleSheet, View } from 'react-native';

import { useAppStore } from '@/store/appStore';
import { Card } from '../ui/Card';
import { Text } from '../ui/Text';
import { spacing, useColors } from '../ui/theme';

/** Says what Orvanta consists of. Nothing is checked for it but the phone's network. */
export function StatusCard() {
  const colors = useColors();
  const hasNetwork = useAppStore((state) => state.networkAvailable);
  return (
    <Card accessible style={styles.card}>
      <View style={styles.line}>
        <View
          style={[styles.dot, { backgroundColor: hasNetwork ? colors.success : colors.warning }]}
        />
        <Text variant="label" style={styles.fill}>
          {hasNetwork ? 'Orvanta Services Connected' : 'No internet connection'}
        </Text>
        <Text variant="caption" color="mutedText">
          v0.4.59
        </Text>
      </View>
      <Text variant="caption" color="mutedText" style={styles.parts}>
        Supabase · Messaging · Cofra · Brovik Manager
      </Text>
    </Card>
  );
}

/**
 * The dot's radius of 4 is half its 8 by 8 size, which makes it a circle.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.tiny, paddingVertical: 14, paddingHorizontal: 18 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  dot: { width: 8, height: 8, borderRadius: 4 },
  fill: { flex: 1 },
  parts: { marginLeft: 16 },
});

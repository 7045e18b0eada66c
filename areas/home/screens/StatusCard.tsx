/*
 * Combines three facts, namely whether there is a network, whether online access has ended and
 * whether it works now, into a coloured dot and a line of text. With a network but neither working
 * nor ended access, it says that the app is connecting.
 */
import { StyleSheet, View } from 'react-native';

import { application } from '@/platform/app/application';
import { useHasLostAccess, useOnlineAccess } from '@/server/access';
import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';

/**
 * Stays in the second line while the app is offline or connecting as well. Only lost access
 * replaces it, with the way to restore it.
 */
const parts = 'Supabase · Messaging · Cofra · Brovik Manager';

/** Shows whether the app is online, and what to do if not. */
export function StatusCard() {
  const colors = useColors();
  const hasNetwork = useAppStore((state) => state.networkAvailable);
  const hasLostAccess = useHasLostAccess();
  const isConnected = useOnlineAccess();
  // `accessible` makes the card one element for screen readers, which read its texts together. The
  // dot says nothing that the text doesn't.
  return (
    <Card accessible style={styles.card}>
      <View style={styles.line}>
        <View
          style={[styles.dot, { backgroundColor: isConnected ? colors.success : colors.warning }]}
        />
        <Text variant="label" style={styles.fill}>
          {isConnected && 'Orvanta Services Connected'}
          {hasLostAccess && 'Online access has ended'}
          {!hasNetwork && 'No internet connection'}
          {hasNetwork && !isConnected && !hasLostAccess && 'Connecting to Orvanta…'}
        </Text>
        <Text variant="caption" color="mutedText">
          v{application.version}
        </Text>
      </View>
      <Text variant="caption" color="mutedText" style={styles.second}>
        {hasLostAccess ? 'Open Settings to restore it' : parts}
      </Text>
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.tiny, paddingVertical: 14, paddingHorizontal: 18 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  dot: { width: 8, height: 8, borderRadius: 4 },
  fill: { flex: 1 },
  second: { marginLeft: spacing.medium },
});

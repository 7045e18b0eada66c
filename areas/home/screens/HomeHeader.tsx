/*
 * Draws the bar with the round logo, the app's name and the button for notifications. The caller's
 * picture and the built-in logo have the same size, so the title stays in place when one replaces
 * the other.
 */
import { Image } from 'expo-image';
import { StyleSheet, View } from 'react-native';

import { IconButton } from '@/ui/IconButton';
import { Logo } from '@/ui/Logo';
import { Text } from '@/ui/Text';
import { sizes, spacing } from '@/ui/theme';

interface HomeHeaderProps {
  /** "" shows the app's own logo. */
  logo: string;
}

export function HomeHeader({ logo }: HomeHeaderProps) {
  return (
    <View style={styles.header}>
      <View style={styles.logo}>
        {logo ? (
          <Image aria-hidden source={logo} contentFit="cover" style={styles.picture} />
        ) : (
          <Logo size={logoSize} />
        )}
      </View>
      <Text variant="strong" accessibilityRole="header" numberOfLines={1} style={styles.title}>
        Orvanta OS
      </Text>
      {/* Does nothing yet: there is no list of notifications. */}
      <IconButton icon="notifications-outline" label="Notifications" onPress={() => {}} />
    </View>
  );
}

/**
 * Also sets the round frame, whose radius is half of it. It may stand below the component, which
 * reads it only when it renders, after the whole module has run.
 */
const logoSize = 32;

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: sizes.header,
    paddingLeft: spacing.gutter,
    paddingRight: 10,
  },
  logo: { width: logoSize, height: logoSize, borderRadius: logoSize / 2, overflow: 'hidden' },
  picture: { width: logoSize, height: logoSize },
  title: { flex: 1 },
});

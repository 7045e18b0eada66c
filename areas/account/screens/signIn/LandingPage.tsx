/*
 * Opens the sign-in with a logo, the product name, a row of features and one button. It reads
 * nothing from the sign-in store; the button moves on to the 'phone' phase through gotoPhase.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon, type IconName } from '@/ui/Icon';
import { Logo } from '@/ui/Logo';
import { Rings } from '@/ui/Rings';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { gotoPhase, type SignIn } from '../../signIn/signIn';
import { ProductName } from './stepPieces';

/**
 * The order here is the order of the columns. The label doubles as the React key, so two features
 * can't have the same one.
 */
const features: { icon: IconName; label: string; line: string }[] = [
  { icon: 'lock-closed-outline', label: 'Encrypted', line: 'E2EE P2P' },
  { icon: 'call-outline', label: 'HD Calls', line: 'Voice & Video' },
  { icon: 'cube-outline', label: 'Modules', line: 'Business ERP' },
];

export function LandingPage({ signIn }: { signIn: SignIn }) {
  // The dividers take their colour from the theme, so that part of the style is made while
  // rendering. Each column but the first draws the line on its left: three features give two lines
  // and none at the outer edge.
  const colors = useColors();
  return (
    <Screen style={styles.page}>
      <View style={styles.hero}>
        <Rings />
        <Logo />
      </View>
      <View style={styles.words}>
        <ProductName variant="display" style={styles.centered} />
        <Text variant="overline" color="mutedText" style={styles.tagline}>
          BUSINESS MEDIA PLATFORM · UNIFIED COMMUNICATIONS
        </Text>
      </View>
      <Card style={styles.features}>
        {features.map(({ icon, label, line }, index) => (
          <View
            key={label}
            style={[
              styles.feature,
              index > 0 && { borderLeftWidth: 1, borderColor: colors.border },
            ]}
          >
            <Icon name={icon} color="accent" style={styles.icon} />
            <Text variant="strong" maxFontSizeMultiplier={1.2} style={styles.centered}>
              {label}
            </Text>
            <Text
              variant="caption"
              color="mutedText"
              maxFontSizeMultiplier={1.2}
              style={styles.centered}
            >
              {line}
            </Text>
          </View>
        ))}
      </Card>
      <Button label="Get Started →" onPress={() => gotoPhase(signIn, 'phone')} />
      <Text variant="overline" color="mutedText" style={styles.centered}>
        VERSION 2.0 · SECURE NODE
      </Text>
    </Screen>
  );
}

/**
 * The hero takes the height that the rest leaves, but at least 200, and the page cuts off what
 * sticks out of it. The card has no horizontal padding, so with flex 1 the three features share
 * its full width equally.
 */
const styles = StyleSheet.create({
  page: { overflow: 'hidden', paddingBottom: spacing.snug },
  hero: { flex: 1, minHeight: 200, alignItems: 'center', justifyContent: 'center' },
  words: { alignItems: 'center', gap: 10, marginBottom: spacing.medium },
  tagline: { maxWidth: 224, textAlign: 'center' },
  features: { flexDirection: 'row', paddingHorizontal: 0 },
  feature: { flex: 1, paddingHorizontal: 2 },
  icon: { marginBottom: 10, textAlign: 'center' },
  centered: { textAlign: 'center' },
});

/*
 * Draws the plain screen that stands in for the app until it can open: the logo with a spinner or
 * message below, and optional buttons. `StartupFailure` is the same screen with a fixed message
 * and a retry button.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Logo } from '@/ui/Logo';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';

interface StartupScreenProps {
  /** An error or an instruction; without it a spinner shows. */
  message?: string;
  /**
   * Buttons below the message or spinner. Without them their wrapper is left out, along with its
   * margin.
   */
  children?: ReactNode;
}

/** Shown while the app starts. The logo never moves, whatever shows below it. */
export function StartupScreen({ message, children }: StartupScreenProps) {
  const colors = useColors();
  return (
    <View style={[styles.screen, { backgroundColor: colors.background }]}>
      <Logo size={88} />
      <View style={styles.below}>
        {message ? (
          <Text color="softText" accessibilityRole="alert" style={styles.message}>
            {message}
          </Text>
        ) : (
          <Spinner size={26} />
        )}
        {children && <View style={styles.actions}>{children}</View>}
      </View>
    </View>
  );
}

interface StartupFailureProps {
  onRetry: () => void;
}

export const StartupFailure = ({ onRetry }: StartupFailureProps) => (
  <StartupScreen message="Unable to open Orvanta. Try again.">
    <Button label="Try again" kind="quiet" onPress={onRetry} />
  </StartupScreen>
);

/**
 * The fixed height of `below` keeps the logo in place: the centred group is equally tall with a
 * spinner, a message or two buttons. With a height that followed the content, the logo would shift
 * upwards as buttons appear.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.gutter },
  below: { alignItems: 'center', height: 220, paddingTop: spacing.huge, width: '100%' },
  message: { textAlign: 'center', maxWidth: 320 },
  actions: { gap: spacing.snug, marginTop: spacing.large, width: '100%', maxWidth: 320 },
});

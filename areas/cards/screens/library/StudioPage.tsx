import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { DoublePressShield } from '@/ui/DoublePressShield';
import { Screen } from '@/ui/Screen';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { StudioHeader } from '../StudioHeader';
import { StudioMessage } from '../StudioMessage';
import { useLittleRoom } from '../useLittleRoom';

interface StudioPageProps {
  /** In place of the studio's own, on pages that lead back to another one. */
  header?: ReactNode;
  /** Where the page leads on. It makes room for the keyboard. */
  footer?: ReactNode;
  /** What keeps the person here, right above the button that was pressed. */
  refusal?: string;
  children: ReactNode;
}

export function StudioPage({ header, footer, refusal, children }: StudioPageProps) {
  const hasFooter = !useLittleRoom();
  return (
    <View style={styles.fill}>
      <Screen
        header={
          <>
            {header || <StudioHeader />}
            <StudioMessage />
          </>
        }
        footer={
          hasFooter &&
          footer && (
            <View style={styles.footer}>
              {Boolean(refusal) && (
                <Text variant="note" color="dangerText" accessibilityLiveRegion="polite">
                  {refusal}
                </Text>
              )}
              {footer}
            </View>
          )
        }
      >
        {children}
      </Screen>
      <DoublePressShield />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  footer: {
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.snug,
  },
});

import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';

import { useIsSeen } from '@/ui/IsShown';
import { Overlay } from '@/ui/Overlay';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { spacing, useColors } from '@/ui/theme';
import { useReducedMotion } from '@/ui/useReducedMotion';

interface PageProps {
  title: string;
  /** Called by the arrow and by the phone's back button. */
  onBack: () => void;
  /** False for pages that contain a list. */
  scrolls?: boolean;
  /** At most two icon buttons, at the right of the title. */
  actions?: ReactNode;
  /** Between the title and the scrolling content. */
  top?: ReactNode;
  footer?: ReactNode;
  children: ReactNode;
}

/**
 * Covers the whole app while its screen is the open one. What a notification or a button opens
 * meanwhile is in front, and the page is there again afterwards.
 */
export function Page({ title, onBack, scrolls = true, actions, top, footer, children }: PageProps) {
  const { background } = useColors();
  const animation = useReducedMotion() ? 'fade' : 'slide';
  const isSeen = useIsSeen();
  return (
    <Overlay
      visible={isSeen}
      aria-label={title}
      animationType={animation}
      backdropColor={background}
      onRequestClose={onBack}
    >
      <Screen
        scrolls={scrolls}
        header={
          <>
            <ScreenHeader title={title} onBack={onBack}>
              {actions}
            </ScreenHeader>
            {top}
          </>
        }
        footer={footer}
        style={scrolls && styles.content}
      >
        {children}
      </Screen>
    </Overlay>
  );
}

const styles = StyleSheet.create({
  content: { gap: spacing.snug },
});

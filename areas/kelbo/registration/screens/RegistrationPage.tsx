/*
 * Frames the registration screens with a strip for failures, a scrolling page under a set heading,
 * and a row of buttons for moving between sections. None of it keeps state: the caller says which
 * place is shown, whether a save is running and which section is open, and a press goes back to
 * the caller as an index. The order and number of the buttons come from SECTIONS, so that index
 * means the same as it does in the form contract.
 */
import type { PropsWithChildren } from 'react';
import { StyleSheet, View } from 'react-native';

import { mixColours } from '@/base/mixColours';
import { SECTIONS } from '@/contract/kelbo/registrationForm';
import { Scroller } from '@/ui/Scroller';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing, useColors } from '@/ui/theme';

/** Above a page, where it is seen wherever the button was that has failed. */
export const RegistrationNotice = (props: PropsWithChildren) => (
  <View style={styles.notice} {...props} />
);

interface RegistrationPageProps extends PropsWithChildren {
  /**
   * Becomes the React key of the scroller. Another value remounts the page and its children, so
   * their local state goes along with the scroll position. Keep it the same for as long as the
   * same page is being filled in.
   */
  place: string;
  isSaving?: boolean;
}

/** In place of the workspace's own content. Another `place` begins at the top. */
export function RegistrationPage({ place, isSaving = false, children }: RegistrationPageProps) {
  return (
    <Scroller key={place} style={styles.fill} contentContainerStyle={styles.page}>
      <View>
        <Text variant="note" color="mutedText">
          Settings / Business Profile
        </Text>
        <View style={styles.title}>
          <Text variant="title" style={styles.fill}>
            Business Registration
          </Text>
          {isSaving && <Spinner size={18} />}
        </View>
      </View>
      {children}
    </Scroller>
  );
}

interface SectionBarProps {
  open: number;
  /**
   * Asked only for sections that aren't open, because the open one takes the accent colour first.
   * Left out, the other marks all get the pressed colour.
   */
  isComplete?: (index: number) => boolean;
  disabled?: boolean;
  onOpen: (index: number) => void;
}

/** The sections as a row of buttons. */
export function SectionBar({ open, isComplete, disabled, onOpen }: SectionBarProps) {
  const colors = useColors();
  // Lies between the surface and the accent, so that a finished section can be told from the open
  // one, which has the full accent.
  const done = mixColours(colors.surface, colors.accent, 0.42);
  return (
    <View style={styles.bar}>
      {SECTIONS.map(({ title }, index) => (
        <Touchable
          key={title}
          accessibilityLabel={`Open ${title}`}
          aria-selected={index === open}
          disabled={disabled}
          onPress={() => onOpen(index)}
          style={styles.segment}
        >
          <View
            style={[
              styles.mark,
              {
                backgroundColor:
                  index === open ? colors.accent : isComplete?.(index) ? done : colors.pressed,
              },
            ]}
          />
        </Touchable>
      ))}
    </View>
  );
}

/**
 * In the bar, a segment is 44 high and its mark 6, which leaves 19 empty above and below. The
 * margin of -6 takes back 6 on each side, so the row looks less tall than the area that can be
 * pressed.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: {
    gap: spacing.medium,
    paddingHorizontal: spacing.gutter,
    paddingTop: spacing.snug,
    paddingBottom: spacing.huge,
  },
  title: { flexDirection: 'row', alignItems: 'center' },
  notice: {
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.small,
  },
  bar: { flexDirection: 'row', marginVertical: -6 },
  // High enough for a thumb, though only the mark shows.
  segment: { flex: 1, justifyContent: 'center', minHeight: 44, paddingHorizontal: 2 },
  mark: { height: 6, borderRadius: 3 },
});

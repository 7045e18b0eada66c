import type { PropsWithChildren } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { SECTIONS } from '@/contract/kelbo/registrationForm';
import { blend } from '@/ui/colors';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing, useColors } from '@/ui/theme';

/** In place of the workspace's own content. Another `place` begins at the top. */
export const RegistrationPage = ({ place, children }: PropsWithChildren<{ place: string }>) => (
  <ScrollView
    key={place}
    keyboardShouldPersistTaps="handled"
    style={styles.fill}
    contentContainerStyle={styles.page}
  >
    <View>
      <Text variant="note" color="mutedText">
        Settings / Business Profile
      </Text>
      <Text variant="title">Business Registration</Text>
    </View>
    {children}
  </ScrollView>
);

interface SectionBarProps {
  open: number;
  isComplete?: (index: number) => boolean;
  disabled?: boolean;
  onOpen: (index: number) => void;
}

/** The sections as a row of buttons. */
export function SectionBar({ open, isComplete, disabled, onOpen }: SectionBarProps) {
  const colors = useColors();
  const done = blend(colors.surface, colors.accent, 0.42);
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

const styles = StyleSheet.create({
  fill: { flex: 1 },
  page: {
    gap: spacing.medium,
    paddingHorizontal: spacing.gutter,
    paddingTop: spacing.small,
    paddingBottom: spacing.huge,
  },
  bar: { flexDirection: 'row' },
  // High enough for a thumb, though only the mark shows.
  segment: { flex: 1, justifyContent: 'center', minHeight: 44, paddingHorizontal: 2 },
  mark: { height: 6, borderRadius: 3 },
});

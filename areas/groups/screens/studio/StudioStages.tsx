/*
 * Draws four numbered marks joined by lines, under a subtitle for the step. The step gives a
 * position from 0 to 2, and a running creation overrides it with 3. Checkmarks, line colors, text
 * colors and the spoken label all follow from that one number, so they can't disagree.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import type { StudioStep } from '../../founding/studio';

/**
 * The order matters: the stage numbers below and the 3 for creation are positions in this list.
 * The spoken label states the total of 4 separately.
 */
const stages = ['Group details', 'Add members', 'Review', 'Create'];

/**
 * "Create" has no entry here because it is no step of its own; isCreating alone leads to it.
 */
const steps: Record<StudioStep, { stage: number; subtitle: string }> = {
  details: { stage: 0, subtitle: 'Set up your group' },
  members: { stage: 1, subtitle: 'Choose who to invite' },
  review: { stage: 2, subtitle: 'Review before creation' },
};

/** How far the group has come. */
export function StudioStages({ step, isCreating }: { step: StudioStep; isCreating: boolean }) {
  const colors = useColors();
  const { stage, subtitle } = steps[step];
  // At review this is 2: marks 1 and 2 are checked and the third shows its number. Once creation
  // runs it is 3, so the third is checked too, while the subtitle stays that of review.
  const current = isCreating ? 3 : stage;
  return (
    <>
      <Text variant="note" color="mutedText">
        {subtitle}
      </Text>
      <View
        accessible
        accessibilityLabel={`Step ${current + 1} of 4: ${stages[current]}`}
        style={styles.stages}
      >
        {stages.map((label, index) => (
          <View key={label} style={styles.stage}>
            {index > 0 && (
              <View
                style={[
                  styles.line,
                  { backgroundColor: index <= current ? colors.accent : colors.outline },
                ]}
              />
            )}
            <View
              style={[
                styles.mark,
                { backgroundColor: index <= current ? colors.accent : colors.raised },
              ]}
            >
              {index < current ? (
                <Icon name="checkmark" size={14} color="onAccent" />
              ) : (
                <Text variant="caption" color={index === current ? 'onAccent' : 'mutedText'}>
                  {index + 1}
                </Text>
              )}
            </View>
            <Text
              variant="caption"
              color={index === current ? 'text' : 'mutedText'}
              maxFontSizeMultiplier={1.2}
              style={styles.label}
            >
              {label}
            </Text>
          </View>
        ))}
      </View>
    </>
  );
}

/**
 * The line's place depends on this: its top is 26 / 2 - 1 = 12, which centers a line of height 2
 * on the mark.
 */
const markSize = 26;

const styles = StyleSheet.create({
  stages: { flexDirection: 'row' },
  stage: { flex: 1, alignItems: 'center', gap: spacing.tiny },
  line: {
    position: 'absolute',
    top: markSize / 2 - 1,
    left: '-50%',
    right: '50%',
    height: 2,
    // From the edge of one mark to that of the next.
    marginHorizontal: markSize / 2,
  },
  mark: {
    alignItems: 'center',
    justifyContent: 'center',
    width: markSize,
    height: markSize,
    borderRadius: radii.round,
  },
  label: { textAlign: 'center' },
});

/*
 * Offers the ways to a new card as a row of radio buttons and reports the pressed one. The choice
 * itself lives with the caller, so the highlight moves when a new way comes back as a prop. In
 * Library that same value picks the page to draw, which is why these props are handed on to
 * whichever page is shown.
 */
import { StyleSheet, View } from 'react-native';

import { Radio, RadioGroup } from '@/ui/forms/Radio';
import { Icon, type IconName } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';

export type CreationWay = 'templates' | 'business' | 'existing';

export interface WayChoiceProps {
  way: CreationWay;
  onChoose: (way: CreationWay) => void;
}

/**
 * The order here is the order on screen, and each way must appear once, as it is also the React
 * key. The compiler does not ask for an entry when CreationWay grows, and Library draws the
 * template pages for a way it has no branch for.
 */
const ways: { way: CreationWay; label: string; icon: IconName }[] = [
  { way: 'templates', label: 'Professional templates', icon: 'color-palette-outline' },
  { way: 'business', label: 'Company card builder', icon: 'business-outline' },
  { way: 'existing', label: 'Upload existing card', icon: 'cloud-upload-outline' },
];

/** The ways to a new card, side by side. */
export function WayChoice({ way, onChoose }: WayChoiceProps) {
  const colors = useColors();
  return (
    <View style={styles.choice}>
      <Text variant="heading">Choose how to create your Business Card</Text>
      <RadioGroup style={styles.ways}>
        {ways.map((one) => {
          const isChosen = one.way === way;
          return (
            <Radio
              key={one.way}
              isChosen={isChosen}
              onPress={() => onChoose(one.way)}
              style={[styles.way, { backgroundColor: isChosen ? colors.pressed : colors.surface }]}
            >
              <Icon name={one.icon} size={22} color={isChosen ? 'accent' : 'mutedText'} />
              <Text variant="caption" color={isChosen ? 'text' : 'softText'} style={styles.label}>
                {one.label}
              </Text>
            </Radio>
          );
        })}
      </RadioGroup>
    </View>
  );
}

const styles = StyleSheet.create({
  choice: { gap: spacing.snug },
  ways: { flexDirection: 'row', gap: spacing.small },
  way: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    minHeight: 80,
    paddingHorizontal: 6,
    paddingVertical: spacing.snug,
    borderRadius: radii.medium,
  },
  label: { textAlign: 'center' },
});

import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { CountBadge } from './CountBadge';
import { Icon, type IconName } from './Icon';
import { Text } from './Text';
import { Touchable } from './Touchable';
import { radii, useColors } from './theme';

interface Segment<Value extends string> {
  value: Value;
  label: string;
  icon?: IconName;
  count?: number;
  /** Shows the count as a badge, for new things. */
  isNew?: boolean;
}

interface SegmentsProps<Value extends string> {
  segments: Segment<Value>[];
  selected: Value;
  onSelect: (value: Value) => void;
}

/** Changes which list is shown below. */
export function Segments<Value extends string>({
  segments,
  selected,
  onSelect,
}: SegmentsProps<Value>) {
  const colors = useColors();
  const { fontScale, width } = useWindowDimensions();
  const isTight = fontScale > 1 || width <= 360 || segments.length > 3;
  return (
    <View accessibilityRole="tablist" style={[styles.bar, { backgroundColor: colors.surface }]}>
      {segments.map(({ value, label, icon, count = 0, isNew }) => {
        const isSelected = value === selected;
        const color = isSelected ? 'text' : 'mutedText';
        return (
          <Touchable
            key={value}
            accessibilityRole="tab"
            aria-selected={isSelected}
            hitSlop={3}
            onPress={() => onSelect(value)}
            style={[
              styles.segment,
              isTight && styles.asWideAsNeeded,
              isSelected && { backgroundColor: colors.pressed },
            ]}
          >
            {icon && <Icon name={icon} size={16} color={color} />}
            <Text
              variant="label"
              color={color}
              numberOfLines={1}
              maxFontSizeMultiplier={1.2}
              style={styles.label}
            >
              {label}
            </Text>
            {isNew ? (
              <CountBadge count={count} />
            ) : (
              count > 0 && (
                <Text variant="caption" color={color} maxFontSizeMultiplier={1.2}>
                  {count}
                </Text>
              )
            )}
          </Touchable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', padding: 3, borderRadius: radii.medium },
  segment: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 40,
    paddingHorizontal: 6,
    borderRadius: 11,
  },
  // Equal widths would cut off the longer labels.
  asWideAsNeeded: { flexBasis: 'auto', gap: 4, paddingHorizontal: 3 },
  label: { flexShrink: 1 },
});

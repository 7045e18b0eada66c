/*
 * Draws a row of tabs and reports presses on them, while the caller keeps the selection. Each
 * segment is first turned into a tab, then put in a cell that sets its width. Whether the cells
 * are equal or wrap depends on the window's width, the font scale and the number of segments.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { CountBadge } from './CountBadge';
import { Icon, type IconName } from './Icon';
import { Text } from './Text';
import { Touchable } from './Touchable';
import { radii, useColors } from './theme';

/**
 * `value` identifies the segment and serves as its React key, so it must be unique within the bar.
 */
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
  /**
   * Also called for a press on the segment that is already selected.
   */
  onSelect: (value: Value) => void;
  disabled?: boolean;
  /** What "Yes" and "No" answer, for screen readers. */
  question?: string;
}

/** Changes which list is shown below. The segments share the line; on a narrow phone, more than two wrap. */
export function Segments<Value extends string>({
  segments,
  selected,
  onSelect,
  question,
  disabled = false,
}: SegmentsProps<Value>) {
  const colors = useColors();
  const { fontScale, width } = useWindowDimensions();
  // Larger text counts as a narrower window: 390 points at a font scale of 1.2 leave 325, which is
  // tight, while at 1 they aren't.
  const isTight = width / fontScale <= 360 || segments.length > 3;
  const bar = [styles.bar, { backgroundColor: colors.surface }];
  // The selected segment stays distinct from the others when disabled, just in weaker colours.
  const [chosen, other] = disabled
    ? (['mutedText', 'disabledText'] as const)
    : (['text', 'mutedText'] as const);
  // Without a `count`, 0 is assumed, and a plain number shows only above 0. `CountBadge` is given
  // the 0 as well.
  const tabs = segments.map(({ value, label, icon, count = 0, isNew }) => {
    const isSelected = value === selected;
    const color = isSelected ? chosen : other;
    return (
      <Touchable
        key={value}
        accessibilityRole="tab"
        accessibilityLabel={question && `${question}: ${label}`}
        aria-selected={isSelected}
        disabled={disabled}
        hitSlop={3}
        onPress={() => onSelect(value)}
        style={[styles.segment, isSelected && { backgroundColor: colors.pressed }]}
      >
        {icon && <Icon name={icon} size={16} color={color} />}
        <Text
          variant="label"
          color={color}
          numberOfLines={2}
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
  });
  // Two segments never wrap, three do only in a tight window, and four or more may in any window.
  const wraps = isTight && segments.length > 2;
  return (
    <View accessibilityRole="tablist" style={[bar, wraps && styles.wrapping]}>
      {tabs.map((tab) => (
        <View key={tab.key} style={wraps ? styles.asWideAsNeeded : styles.equal}>
          {tab}
        </View>
      ))}
    </View>
  );
}

/**
 * `equal` ignores the length of the labels, while `asWideAsNeeded` starts from it and then shares
 * out what is left of the line. The bar's padding of 3 equals the `hitSlop` of the segments, so
 * presses on its rim count too.
 */
const styles = StyleSheet.create({
  bar: { flexDirection: 'row', padding: 3, borderRadius: radii.medium },
  wrapping: { flexWrap: 'wrap' },
  equal: { flex: 1 },
  asWideAsNeeded: { flexGrow: 1, maxWidth: '100%' },
  segment: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 40,
    paddingHorizontal: 6,
    borderRadius: 11,
  },
  label: { flexShrink: 1, textAlign: 'center' },
});

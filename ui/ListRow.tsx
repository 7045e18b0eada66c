import type { ReactNode } from 'react';
import { type AccessibilityProps, StyleSheet, useWindowDimensions, View } from 'react-native';

import { CountBadge } from './CountBadge';
import { Icon, type IconName } from './Icon';
import { ownDirection, Text } from './Text';
import { Touchable } from './Touchable';
import { type Colors, sizes, spacing, useColors } from './theme';

export interface ListRowProps
  extends Pick<
    AccessibilityProps,
    'accessibilityLabel' | 'accessibilityRole' | 'aria-busy' | 'aria-checked'
  > {
  title: string;
  /** After the title, for states such as muted or pinned. */
  titleIcon?: IconName;
  /** What the icon means, for screen readers. */
  titleIconLabel?: string;
  /** After the title, and there also when that is cut off. */
  titleEnd?: string;
  note?: string;
  /** Below the note. */
  children?: ReactNode;
  /** An Avatar, an IconTile or an Icon. */
  leading?: ReactNode;
  time?: string;
  count?: number;
  /** What is counted, for screen readers: "unread". */
  countLabel?: string;
  /** Makes the row's text bolder. */
  unread?: boolean;
  /** Anything else at the right end. */
  trailing?: ReactNode;
  /** For rows that open a page. */
  chevron?: boolean;
  /** A line above the row. For every row but the first. */
  separator?: boolean;
  /** For menus in a Card without padding. The text wraps instead of being cut off. */
  inset?: boolean;
  /** There, too, the note keeps to one line: it only reminds people of what the row opens. */
  shortNote?: boolean;
  color?: keyof Colors;
  disabled?: boolean;
  onPress?: () => void;
  onLongPress?: () => void;
}

/** The least that leaves a name readable. */
const wordsWidth = 120;

/** As much as the whole name takes, about, but no more than fits beside an icon at the row's end. */
const widthOfName = (name: string, fontScale: number): number =>
  Math.max(wordsWidth * fontScale, Math.min(215, name.length * 8.3 * fontScale));

export function ListRow({
  title,
  titleIcon,
  titleIconLabel,
  titleEnd,
  note,
  children,
  leading,
  time,
  count = 0,
  countLabel,
  unread = count > 0,
  trailing,
  chevron = false,
  separator = false,
  inset = false,
  shortNote = !inset,
  color = 'text',
  disabled = false,
  onPress,
  onLongPress,
  ...accessibility
}: ListRowProps) {
  const colors = useColors();
  const { fontScale } = useWindowDimensions();
  const lines = inset ? undefined : 1;
  const wraps = inset || Boolean(trailing);
  const words = (
    <View
      style={[
        styles.words,
        wraps && { flexBasis: inset ? wordsWidth * fontScale : widthOfName(title, fontScale) },
      ]}
    >
      <View style={styles.line}>
        <Text
          variant="strong"
          color={disabled ? 'disabledText' : color}
          numberOfLines={lines}
          style={[ownDirection, styles.title]}
        >
          {title}
        </Text>
        {titleEnd && (
          <Text variant="strong" color={disabled ? 'disabledText' : color}>
            {titleEnd}
          </Text>
        )}
        {titleIcon && (
          <View role="img" aria-label={titleIconLabel}>
            <Icon name={titleIcon} size={14} color="mutedText" />
          </View>
        )}
        {Boolean(time) && (
          <Text variant="caption" color={unread ? 'text' : 'mutedText'} style={styles.time}>
            {time}
          </Text>
        )}
      </View>
      {(note || count > 0) && (
        <View style={styles.line}>
          <Text
            variant={unread ? 'label' : 'note'}
            color={unread ? 'text' : 'mutedText'}
            numberOfLines={shortNote ? 1 : undefined}
            style={[ownDirection, styles.fill]}
          >
            {note}
          </Text>
          <CountBadge count={count} label={countLabel} />
        </View>
      )}
      {children}
    </View>
  );
  const content = (
    <>
      {leading}
      <View style={[styles.body, wraps && styles.wrapping]}>
        {separator && <View style={[styles.separator, { backgroundColor: colors.border }]} />}
        {words}
        {trailing}
      </View>
      {chevron && <Icon name="chevron-forward" size={16} color="mutedText" />}
    </>
  );
  const style = [styles.row, inset && styles.inset, inset && !note && styles.low];
  if (!onPress && !onLongPress && !disabled) return <View style={style}>{content}</View>;
  return (
    <Touchable
      {...accessibility}
      disabled={disabled}
      onPress={onPress}
      onLongPress={onLongPress}
      style={style}
    >
      {content}
    </Touchable>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    minHeight: sizes.row,
    paddingHorizontal: spacing.gutter,
    overflow: 'hidden',
  },
  inset: { gap: spacing.snug, paddingHorizontal: 14 },
  low: { minHeight: 56 },
  body: {
    flex: 1,
    flexDirection: 'row',
    alignSelf: 'stretch',
    alignItems: 'center',
    gap: 14,
    minWidth: 0,
    paddingVertical: 10,
  },
  // What stands at the end goes below the words where these need the room.
  wrapping: { flexWrap: 'wrap', alignContent: 'center', gap: spacing.snug, rowGap: 6 },
  words: { flex: 1, gap: 2, minWidth: 0 },
  // Reaches past the row's padding, and is clipped at the row's edge.
  separator: { position: 'absolute', top: 0, left: 0, right: -200, height: 1 },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small, minHeight: 20 },
  title: { flexShrink: 1 },
  time: { flexShrink: 0, marginLeft: 'auto' },
  fill: { flex: 1 },
});

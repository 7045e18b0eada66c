/*
 * Draws one row of a queue: title and notes at the left, then a badge, buttons or both. The
 * content type is exported apart from the separator, so callers describe what a row says while the
 * list decides where lines go.
 */
import { StyleSheet, View } from 'react-native';

import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import type { IconName } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { ownDirection, Text } from '@/ui/Text';
import { spacing, useColors } from '@/ui/theme';
import { NamedText } from './NamedText';

/**
 * Labels tell the buttons of an entry apart as React keys, so they must differ within it.
 */
interface EntryButton {
  label: string;
  /** Shows instead of the label. */
  icon?: IconName;
  kind?: 'quiet' | 'danger';
  onPress: () => void;
}

export interface EntryContent {
  title: string;
  /** Below the title, one line each. */
  notes: string[];
  /** Instead of buttons, for what is done. */
  tag?: string;
  /**
   * Nothing in the type rules out a tag together with buttons; both would be drawn.
   */
  buttons?: EntryButton[];
}

interface EntryProps extends EntryContent {
  /** A line above. For every entry but the first. */
  separator: boolean;
}

/** An entry of a queue. Its buttons move below the text if both don't fit side by side. */
export function Entry({ title, notes, tag, buttons, separator }: EntryProps) {
  const colors = useColors();
  return (
    <View style={[styles.entry, separator && { borderTopWidth: 1, borderTopColor: colors.border }]}>
      <View style={styles.text}>
        <Text variant="strong" style={ownDirection}>
          {title}
        </Text>
        {notes.map((note, index) => (
          <NamedText key={index} variant="note" color="mutedText">
            {note}
          </NamedText>
        ))}
      </View>
      {tag && <Badge label={tag} tone="accent" />}
      {buttons && (
        <View style={styles.buttons}>
          {buttons.map(({ label, icon, kind = 'quiet', onPress }) => {
            // Screen readers hear the title too, since many rows repeat the same button: "Approve"
            // on a row titled "Login" is read as "Approve: Login".
            const name = `${label}: ${title}`;
            // An icon button has no quiet kind, so anything but danger takes the accent colours.
            return icon ? (
              <IconButton
                key={label}
                icon={icon}
                label={name}
                color={kind === 'danger' ? 'dangerText' : 'accent'}
                onPress={onPress}
                style={{ backgroundColor: colors[kind === 'danger' ? 'dangerSoft' : 'accentSoft'] }}
              />
            ) : (
              <Button
                key={label}
                compact
                kind={kind}
                label={label}
                accessibilityLabel={name}
                onPress={onPress}
              />
            );
          })}
        </View>
      )}
    </View>
  );
}

/**
 * The text asks for 160 before it grows. If that and the buttons exceed the row's width, flexWrap
 * moves the buttons to the next line, where the automatic left margin keeps them at the right.
 */
const styles = StyleSheet.create({
  entry: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: spacing.snug,
    padding: spacing.medium,
  },
  text: { flexGrow: 1, flexBasis: 160, flexShrink: 1, gap: 2 },
  buttons: { flexDirection: 'row', gap: spacing.small, marginLeft: 'auto' },
});

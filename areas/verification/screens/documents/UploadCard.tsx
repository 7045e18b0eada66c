/*
 * Draws one piece of evidence as a card to press, with its icon, wording and colours derived from
 * the flags it is given. It keeps no state: the caller owns the flags and does the work of a
 * press.
 */
import { StyleSheet, View } from 'react-native';

import { Badge } from '@/ui/Badge';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, useColors } from '@/ui/theme';

interface UploadCardProps {
  title: string;
  /**
   * Seen only while the card is neither busy, done nor disabled, so it can't carry anything that
   * must stay readable.
   */
  detail: string;
  done: boolean;
  busy: boolean;
  /**
   * Adds the badge and nothing more; no rule is enforced here.
   */
  required?: boolean;
  disabled: boolean;
  onPress: () => void;
}

/**
 * The order of the tests sets the priority. A saved item being replaced is both busy and done, and
 * reads as uploading; once finished it reads "Saved. Tap to replace.", or the wording without the
 * offer if it is disabled.
 */
function describe({ detail, done, busy, disabled }: UploadCardProps): string {
  if (busy) return 'Hashing and uploading privately…';
  if (done) return disabled ? 'Saved · not requested for correction' : 'Saved. Tap to replace.';
  return disabled ? 'Not reopened by Ridaviv Ozozaz' : detail;
}

export function UploadCard(props: UploadCardProps) {
  // Both disabled and busy block a press, but only disabled fades the card, so one at work keeps
  // its full strength.
  const { title, done, busy, required = false, disabled, onPress } = props;
  const colors = useColors();
  return (
    <Touchable
      aria-busy={busy}
      disabled={disabled || busy}
      onPress={onPress}
      style={[styles.card, { backgroundColor: colors.surface }, disabled && styles.faded]}
    >
      <View style={[styles.mark, { backgroundColor: done ? colors.accentSoft : colors.raised }]}>
        {busy ? (
          <Spinner size={20} />
        ) : (
          <Icon
            name={done ? 'checkmark' : 'cloud-upload-outline'}
            size={22}
            color={done ? 'accent' : 'softText'}
          />
        )}
      </View>
      <View style={styles.words}>
        <Text variant="strong">{title}</Text>
        <Text variant="note" color="mutedText">
          {describe(props)}
        </Text>
        {required && (
          <View style={styles.badge}>
            <Badge label="REQUIRED" />
          </View>
        )}
      </View>
    </Touchable>
  );
}

/**
 * The badge sits in a row so that it keeps its own width; in a column it would by default stretch
 * across the card.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    gap: spacing.snug,
    padding: spacing.medium,
    borderRadius: radii.large,
  },
  faded: { opacity: 0.55 },
  mark: {
    alignItems: 'center',
    justifyContent: 'center',
    width: 44,
    height: 44,
    borderRadius: radii.medium,
  },
  words: { flex: 1, gap: 2 },
  badge: { flexDirection: 'row', marginTop: spacing.tiny },
});

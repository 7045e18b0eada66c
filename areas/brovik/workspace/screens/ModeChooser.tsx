/*
 * Asks on which side the person wants to use the workspace, and hands the chosen mode to onChoose.
 * It keeps no state of its own: WorkspaceFrame shows it while the mode is null and writes the
 * choice into the frame, which takes the chooser off the screen again. The rows come from a fixed
 * list, in its order.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, type tints, useColors } from '@/ui/theme';
import type { BrovikWorkspaceMode } from '../tabs';

interface ModeChooserProps {
  onChoose: (mode: BrovikWorkspaceMode) => void;
}

interface Entry {
  /**
   * Both what onChoose gets and the React key of the row, so a mode may stand in the list only
   * once.
   */
  mode: BrovikWorkspaceMode;
  /**
   * Screen readers say this for the whole row, in place of the short form and the note.
   */
  title: string;
  /** How the workspace calls them. */
  short: string;
  note: string;
  icon: IconName;
  tint: keyof typeof tints;
}

const entries: Entry[] = [
  {
    mode: 'business',
    title: 'Tailor / Business',
    short: 'T/B',
    note: 'Run your tailoring business: clients, orders, measurements, invoicing and production.',
    icon: 'business-outline',
    tint: 'mint',
  },
  {
    mode: 'individual',
    title: 'Individual / Client',
    short: 'I/C',
    note: 'Find a tailor, request work, follow orders and communicate as a client.',
    icon: 'person-outline',
    tint: 'blue',
  },
];

/** Both sides of the workspace. */
export function ModeChooser({ onChoose }: ModeChooserProps) {
  const colors = useColors();
  return (
    <ScrollView contentContainerStyle={styles.page}>
      <Icon name="cut-outline" size={40} color="services" />
      <Text variant="title" style={styles.centred}>
        Brovik Manager
      </Text>
      <Text color="mutedText" style={styles.centred}>
        How would you like to use Brovik Manager?
      </Text>
      <View style={styles.entries}>
        {entries.map(({ mode, title, short, note, icon, tint }) => (
          <Touchable
            key={mode}
            accessibilityLabel={title}
            onPress={() => onChoose(mode)}
            style={[styles.entry, { backgroundColor: colors.surface }]}
          >
            <IconTile icon={icon} tint={tint} size={48} />
            <View style={styles.words}>
              <Text variant="strong">
                {title}
                <Text color="mutedText">{` (${short})`}</Text>
              </Text>
              <Text variant="note" color="mutedText">
                {note}
              </Text>
            </View>
            <Icon name="chevron-forward" size={16} color="mutedText" />
          </Touchable>
        ))}
      </View>
    </ScrollView>
  );
}

/**
 * The page grows to at least the height of the screen, so its content stands in the middle, and
 * scrolls if large letters make it taller. As the page centres its children, the entries must
 * stretch themselves to get the full width. In a row the words take what the tile and the arrow
 * leave, so a long note wraps and doesn't push the arrow out.
 */
const styles = StyleSheet.create({
  page: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
    padding: spacing.gutter,
  },
  centred: { textAlign: 'center' },
  entries: { alignSelf: 'stretch', gap: spacing.snug, marginTop: spacing.large },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: spacing.medium,
    borderRadius: radii.large,
  },
  words: { flex: 1, gap: 2 },
});

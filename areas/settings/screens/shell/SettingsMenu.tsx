/*
 * Draws the front page of Settings: a row of screen colours to choose from, and the list of
 * sections that are open to this user. Choosing a colour changes the page's store, which redraws
 * the menu, and also passes the colour on to be stored. Pressing a section selects it in the same
 * store. Each colour chip measures its own place, and the chosen one asks the menu to scroll to
 * it.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { useAppStore } from '@/store/appStore';
import { Card } from '@/ui/Card';
import { Radio } from '@/ui/forms/Radio';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import { type ScreenColour, screenColours, storeScreenColour } from '../../screenColours';
import { RestoreAccess } from '../RestoreAccess';
import { sections } from '../sections';
import { useSettings } from './useSettings';

export function SettingsMenu() {
  const page = useSettings();
  const colors = useColors();
  const user = useAppStore((state) => state.user);
  // Compared with the entries of `screenColours` by identity, not by id. Whatever is put into the
  // store has to be one of those very objects; an equal copy would leave no chip marked.
  const chosen = useStore(page.store, (state) => state.colour);
  const chips = useRef<ScrollView>(null);
  const choose = (colour: ScreenColour) => {
    page.store.setState({ colour });
    storeScreenColour(colour);
  };
  // A section without `isFor` passes for everyone. The others are asked with the current user, who
  // may be null, and are asked again when the user changes.
  const shown = sections.filter(({ isFor }) => !isFor || isFor(user));
  return (
    <>
      <RestoreAccess />
      <SectionLabel>SCREEN COLOUR</SectionLabel>
      <ScrollView
        ref={chips}
        horizontal
        showsHorizontalScrollIndicator={false}
        accessibilityRole="radiogroup"
        style={styles.chips}
        contentContainerStyle={styles.chipRow}
      >
        {screenColours.map((colour) => (
          <ColourChip
            key={colour.id}
            colour={colour}
            isChosen={colour === chosen}
            onPress={() => choose(colour)}
            onReveal={(left) => chips.current?.scrollTo({ x: left - spacing.gutter })}
          />
        ))}
      </ScrollView>
      <SectionLabel style={styles.label}>ACCOUNT</SectionLabel>
      <Card
        padded={false}
        style={[styles.menu, { backgroundColor: chosen.card, borderColor: colors.border }]}
      >
        {shown.map(({ id, title, note, icon, tint }, index) => (
          <ListRow
            key={id}
            inset
            chevron
            separator={index > 0}
            title={title}
            note={note}
            leading={<IconTile icon={icon} tint={tint} />}
            onPress={() => page.select(id)}
          />
        ))}
      </Card>
    </>
  );
}

/**
 * The chip knows only its own place; scrolling is left to the menu, which holds the ref to the
 * row.
 */
interface ColourChipProps {
  colour: ScreenColour;
  isChosen: boolean;
  onPress: () => void;
  /** Brings the chosen chip into view. It is this far from the start of the row. */
  onReveal: (left: number) => void;
}

function ColourChip({ colour, isChosen, onPress, onReveal }: ColourChipProps) {
  const colors = useColors();
  // Unknown until the first layout. Null stands for that, since 0 would be a valid place.
  const [left, setLeft] = useState<number | null>(null);
  // The menu passes a new `onReveal` on each render. As a dependency of the effect, it would
  // scroll the row back to the chosen chip at each of them, even while the person looks through
  // the others.
  const reveal = useEffectEvent(onReveal);
  useEffect(() => {
    // Runs once the chosen chip has been measured, and again when another is chosen or the place
    // changes. The first chip lies one gutter into the row, because of the row's padding, so the
    // menu scrolls to gutter - gutter = 0; later chips stop one gutter from the edge.
    if (isChosen && left !== null) reveal(left);
  }, [isChosen, left]);
  return (
    <Radio
      isChosen={isChosen}
      onPress={onPress}
      onLayout={({ nativeEvent }) => setLeft(nativeEvent.layout.x)}
      style={[
        styles.chip,
        { backgroundColor: colour.background, borderColor: colors.border },
        isChosen && { borderWidth: 2, borderColor: colors.accent },
      ]}
    >
      <View style={[styles.dot, { backgroundColor: colour.card, borderColor: colors.outline }]} />
      <Text variant="label" color={isChosen ? 'accent' : 'softText'}>
        {colour.label}
      </Text>
    </Radio>
  );
}

/**
 * The negative margin of `chips` and the padding of `chipRow` cancel out, which lines the first
 * chip up with the rest of the menu. The menu's `scrollTo` subtracts the same gutter, so all three
 * have to change together.
 */
const styles = StyleSheet.create({
  // Reaches the edges of the screen, so that chips don't end in the middle of nowhere.
  chips: { flexGrow: 0, marginHorizontal: -spacing.gutter },
  chipRow: { gap: spacing.small, paddingHorizontal: spacing.gutter },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  dot: { width: 14, height: 14, borderWidth: 1, borderRadius: 7 },
  label: { marginTop: spacing.snug },
  menu: { borderWidth: 1 },
});

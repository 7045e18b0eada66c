/*
 * Lets a person find a colour through palettes, a grid, hex text or channel numbers, and hands it
 * to the caller with an opacity. Typing changes only a draft in `ColourDesigner`; swatches, grid
 * and the Apply button all go through `apply`, which checks the colour, calls `onApply` and
 * remembers what was taken. `Palettes` shows built-in sets beside those stored for the owner, and
 * can save the draft among them.
 */
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { useAppStore } from '@/store/appStore';
import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing, useColors } from '@/ui/theme';
import {
  builtInPalettes,
  channelsOf,
  customPalettes,
  fromChannels,
  isColour,
  withRecent,
  withSavedColour,
} from '../../colours/palettes';
import type { BcgCustomPalette } from '../../storedKeys';
import { Disclosure } from '../editor/controls';
import { ColourGrid } from './ColourGrid';

interface ColorPanelProps {
  label: string;
  /** What is applied now. */
  current: string;
  /**
   * A share from 0 to 1; the input shows it as a percentage.
   */
  opacity?: number;
  /**
   * Without it the opacity input is hidden and `onApply` gets 1.
   */
  allowOpacity?: boolean;
  disabled?: boolean;
  /** Tells whether the colour was taken. */
  onApply: (colour: string, opacity: number) => Promise<unknown>;
}

/**
 * The swatch on the closed panel shows the applied colour, not the draft, and is left out when
 * that is no valid colour.
 */
export const BcgColorPanel = (props: ColorPanelProps) => (
  <Disclosure
    label={`${props.label} · COLOUR DESIGNER`}
    swatch={isColour(props.current) ? props.current : undefined}
  >
    <ColourDesigner {...props} />
  </Disclosure>
);

function ColourDesigner({
  current,
  opacity = 1,
  allowOpacity = false,
  disabled,
  onApply,
}: ColorPanelProps) {
  const colors = useColors();
  // Kept in upper case, because swatches are marked by comparing strings exactly. White stands in
  // when the current value is no colour.
  const [colour, setColour] = useState(isColour(current) ? current.toUpperCase() : '#FFFFFF');
  // Held as text so that it can be half typed. An opacity of 0.35 begins as 35.
  const [opacityText, setOpacityText] = useState(String(Math.round(opacity * 100)));
  const [recent, setRecent] = useState<string[]>([]);
  // The props as last seen, to notice when they change from outside.
  const [applied, setApplied] = useState({ current, opacity });
  // Undo, or another phone, may change what is applied.
  if (applied.current !== current || applied.opacity !== opacity) {
    // State set during rendering makes React render again at once, before the old draft is shown.
    // This line must stay in the branch, as it makes the condition false again; without it the
    // rendering would not end.
    setApplied({ current, opacity });
    if (isColour(current)) setColour(current.toUpperCase());
    setOpacityText(String(Math.round(opacity * 100)));
  }

  async function apply(wanted: string) {
    const share = Number(opacityText) / 100;
    // 50 becomes 0.5 and passes, 150 becomes 1.5 and stops here. The comparison is negated as a
    // whole so that text which is no number stops here too, since NaN fails both halves.
    if (!isColour(wanted) || !(share >= 0 && share <= 1)) return;
    const chosen = wanted.toUpperCase();
    // Set before the wait, so the mark moves to the touched swatch immediately.
    setColour(chosen);
    // Only an exact `false` means refused; a callback that resolves with nothing counts as taken.
    // Refused colours don't enter the recent ones.
    if ((await onApply(chosen, allowOpacity ? share : 1)) === false) return;
    setRecent((others) => withRecent(others, chosen));
  }

  const isValid = isColour(colour);
  // The mark follows the draft, so a swatch is also marked when its value is typed by hand.
  const swatches = { marked: colour, disabled, onChoose: apply };
  return (
    <>
      <Palettes colour={colour} {...swatches} />
      <SectionLabel>Visual colour selector</SectionLabel>
      <ColourGrid disabled={disabled} onChoose={apply} />
      <View style={styles.row}>
        <View
          style={[
            styles.preview,
            { backgroundColor: isValid ? colour : '#FFFFFF', borderColor: colors.outline },
          ]}
        />
        <View style={styles.fill}>
          <TextField
            label="HEX"
            accessibilityLabel="Hexadecimal colour"
            value={colour}
            maxLength={7}
            autoCapitalize="characters"
            autoCorrect={false}
            onChangeText={(text) => setColour(text.toUpperCase())}
          />
        </View>
        <Button
          kind="quiet"
          label="Apply"
          disabled={disabled || !isValid}
          onPress={() => void apply(colour)}
        />
      </View>
      <View style={styles.row}>
        <Channels colour={colour} onChange={setColour} />
        {allowOpacity && (
          <View style={styles.fill}>
            <TextField
              label="Opacity %"
              value={opacityText}
              maxLength={3}
              keyboardType="number-pad"
              onChangeText={setOpacityText}
            />
          </View>
        )}
      </View>
      {recent.length > 0 && (
        <>
          <SectionLabel>Recently used</SectionLabel>
          <Swatches colours={recent} {...swatches} />
        </>
      )}
    </>
  );
}

interface ChannelsProps {
  colour: string;
  onChange: (colour: string) => void;
}

function Channels({ colour, onChange }: ChannelsProps) {
  const channels = channelsOf(colour);
  return ['R', 'G', 'B'].map((name, place) => (
    <View key={name} style={styles.fill}>
      <TextField
        label={name}
        value={String(channels[place])}
        keyboardType="number-pad"
        onChangeText={(text) => {
          // Up to three digits, or none, are let through; other text leaves the colour as it was.
          // Empty text becomes 0. The upper limit isn't checked here, so `fromChannels` may be
          // given 999.
          if (!/^\d{0,3}$/.test(text)) return;
          onChange(fromChannels(channels.map((old, at) => (at === place ? Number(text) : old))));
        }}
      />
    </View>
  ));
}

interface SwatchesProps {
  /**
   * The colours serve as React keys as well, so one list must not hold the same colour twice.
   */
  colours: string[];
  marked?: string;
  /** Says what a colour is, to those who don't see it. */
  nameFor?: (colour: string) => string;
  disabled?: boolean;
  onChoose: (colour: string) => void;
}

export function Swatches({
  colours,
  marked,
  nameFor = (colour) => `Select colour ${colour}`,
  disabled,
  onChoose,
}: SwatchesProps) {
  const colors = useColors();
  return (
    <View style={styles.swatches}>
      {colours.map((colour) => (
        <Touchable
          key={colour}
          feedback="fade"
          accessibilityLabel={nameFor(colour)}
          aria-pressed={colour === marked}
          disabled={disabled}
          onPress={() => onChoose(colour)}
          style={[
            styles.swatch,
            {
              backgroundColor: colour,
              borderColor: colour === marked ? colors.accent : colors.outline,
            },
            colour === marked && styles.marked,
          ]}
        >
          {null}
        </Touchable>
      ))}
    </View>
  );
}

/** Sets of colours that go together, and those that the person keeps. */
function Palettes({ colour, ...swatches }: Omit<SwatchesProps, 'colours'> & { colour: string }) {
  const owner = useAppStore((state) => state.user?.ovUserId ?? '');
  const [own, setOwn] = useState<BcgCustomPalette[]>([]);
  // The choice is kept by name, not by position, so it still holds when stored palettes join the
  // list.
  const [selected, setSelected] = useState('Professional');
  const [name, setName] = useState('');
  // The flag drops an answer that comes after the owner has changed or the panel has closed, so a
  // slow load can't put one account's palettes in front of another.
  useEffect(() => {
    let isCurrent = true;
    customPalettes.load(owner).then(
      (palettes) => isCurrent && setOwn(palettes),
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [owner]);

  async function save() {
    // Cut to the same 32 characters that the input allows.
    const wanted = name.trim().slice(0, 32);
    // Written as a function because it is applied twice: to the list on the screen for an instant
    // result, then to the stored one, which may hold more by now. It must therefore depend only on
    // the list it is given, the name and the colour.
    const change = (palettes: BcgCustomPalette[]) => withSavedColour(palettes, wanted, colour);
    setOwn(change);
    setSelected(wanted);
    // What other panels have saved meanwhile comes back with it.
    await customPalettes.change(owner, change).then(setOwn, () => {});
  }

  const palettes = [...builtInPalettes, ...own];
  // Falls back to the first palette while none has the selected name.
  const shown = palettes.find((palette) => palette.name === selected) ?? palettes[0];
  const { disabled } = swatches;
  return (
    <>
      <ScrollView horizontal showsHorizontalScrollIndicator={false}>
        <View style={styles.tabs}>
          {palettes.map((palette, place) => (
            <Chip
              key={place}
              label={palette.name}
              selected={palette.name === selected}
              onPress={() => setSelected(palette.name)}
            />
          ))}
        </View>
      </ScrollView>
      <Swatches colours={shown?.colors ?? []} {...swatches} />
      <Disclosure label="Keep this colour" icon="bookmark-outline">
        <TextField label="Custom palette name" value={name} maxLength={32} onChangeText={setName} />
        <Button
          compact
          kind="quiet"
          label="Save colour"
          disabled={disabled || !isColour(colour) || !owner || !name.trim()}
          onPress={() => void save()}
        />
        <Text variant="caption" color="mutedText">
          Custom palettes are saved privately on this device for the current Orvanta account; cloud
          synchronisation is not yet enabled.
        </Text>
      </Disclosure>
    </>
  );
}

/**
 * `marked` comes after `swatch` in the style list, so its border of 3 replaces the border of 1.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.small },
  fill: { flex: 1 },
  preview: {
    width: sizes.button,
    height: sizes.button,
    borderWidth: 1,
    borderRadius: radii.medium,
  },
  tabs: { flexDirection: 'row', gap: spacing.small, paddingVertical: 5 },
  swatches: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  swatch: { width: sizes.touch, height: sizes.touch, borderWidth: 1, borderRadius: radii.tile },
  marked: { borderWidth: 3 },
});

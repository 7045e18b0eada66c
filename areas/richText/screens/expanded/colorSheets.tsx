/*
 * Holds the contents of two colour sheets, text colours and highlights, both built from the same
 * palette of swatches. A choice sends its command to the editor and closes the sheet. Text colours
 * go further: a choice, from a swatch or from the typed HEX, also enters the recent colours. Those
 * live in the texts that the owner keeps, so the changed texts must be passed back in to show.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { SectionLabel } from '@/ui/SectionLabel';
import { spacing } from '@/ui/theme';
import { ColorChoice } from '../toolbar/ColorChoice';
import type { SheetContentProps } from './sheetTexts';
import { ToolField } from './ToolField';

/**
 * Ignores case, so a typed #087f8c counts as the listed #087F8C.
 */
const isSameColor = (one: string, other: string) => one.toLowerCase() === other.toLowerCase();

interface PaletteProps {
  title: string;
  colors: string[];
  current: string;
  onChoose: (color: string) => void;
}

const Palette = ({ title, colors, current, onChoose }: PaletteProps) => (
  <View style={styles.palette}>
    <SectionLabel>{title}</SectionLabel>
    <View style={styles.choices}>
      {colors.map((color) => (
        <ColorChoice
          key={color}
          color={color}
          label={`Color ${color}`}
          isActive={isSameColor(color, current)}
          onPress={() => onChoose(color)}
        />
      ))}
    </View>
  </View>
);

const THEME_TEXT_COLORS = [
  '#07111F',
  '#12304A',
  '#087F8C',
  '#0F9D8A',
  '#1E63D7',
  '#7B61FF',
  '#C23B68',
  '#F28C28',
];
const STANDARD_TEXT_COLORS = [
  '#000000',
  '#444444',
  '#777777',
  '#FFFFFF',
  '#D32F2F',
  '#F57C00',
  '#FBC02D',
  '#388E3C',
  '#1976D2',
  '#512DA8',
  '#C2185B',
  '#00838F',
];
const HIGHLIGHT_COLORS = [
  '#FFF59D',
  '#FFE082',
  '#FFCCBC',
  '#F8BBD0',
  '#E1BEE7',
  '#C5CAE9',
  '#BBDEFB',
  '#B2EBF2',
  '#B2DFDB',
  '#C8E6C9',
  '#DCEDC8',
  '#F5F5F5',
];
const mostRecentColors = 6;

export const usualColor = '#132033';

export function TextColors({ editor, texts, onTextsChange, onClose }: SheetContentProps) {
  const { recentColors, customHex } = texts;
  const choose = (color: string) => {
    editor.command('setColor', { color });
    // Takes the chosen colour out, in whichever letter case, before it goes in front, so it can't
    // stand in the list twice. Palette uses the colours as keys and relies on that.
    const others = recentColors.filter((recent) => !isSameColor(recent, color));
    // With six recent colours, choosing the third moves it to the front and keeps six; choosing a
    // new one pushes out the last.
    const latest = [color, ...others].slice(0, mostRecentColors);
    onTextsChange({ ...texts, recentColors: latest });
    onClose();
  };
  // The usual colour is in neither fixed list, so a selection without a colour marks a swatch only
  // if that colour is among the recent ones.
  const palette = { current: editor.selection.color || usualColor, onChoose: choose };
  return (
    <>
      {recentColors.length > 0 && <Palette title="Recent" colors={recentColors} {...palette} />}
      <Palette title="Orvanta theme" colors={THEME_TEXT_COLORS} {...palette} />
      <Palette title="Standard" colors={STANDARD_TEXT_COLORS} {...palette} />
      <SectionLabel>Custom HEX</SectionLabel>
      <View style={styles.entry}>
        <ToolField
          placeholder="#087F8C"
          accessibilityLabel="Custom HEX"
          autoCapitalize="characters"
          maxLength={9}
          value={customHex}
          onChangeText={(text) => onTextsChange({ ...texts, customHex: text })}
        />
        <Button
          compact
          label="Apply"
          disabled={!/^#[\da-f]{6}$/i.test(customHex)}
          onPress={() => choose(customHex)}
        />
      </View>
    </>
  );
}

export const Highlights = ({ editor, onClose }: SheetContentProps) => (
  <Palette
    title="Highlight colors"
    colors={HIGHLIGHT_COLORS}
    current={editor.selection.highlightColor ?? ''}
    onChoose={(color) => {
      editor.command('toggleHighlight', { color });
      onClose();
    }}
  />
);

const styles = StyleSheet.create({
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  palette: { gap: spacing.small },
  entry: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
});

/*
 * Lets people choose a font, a text colour or a list type for the current selection. Each sheet
 * compares its options with `selection` to mark the ones that apply, and a press sends one
 * `command` and then closes the sheet. The sheets hold no state, so whoever renders them owns
 * `isOpen` and has to pass a fresh selection for the marks to be right.
 */
import { StyleSheet, View } from 'react-native';

import type { Fields } from '@/base/fields';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { Sheet } from '@/ui/Sheet';
import { spacing } from '@/ui/theme';
import { ORVANTA_FONT_CATALOG } from '../../document/fonts';
import { fontTextOf, namedFonts } from '../../editor/currentFont';
import type { RichEditorSelectionState } from '../../editor/messages';
import { ColorChoice } from './ColorChoice';

interface SheetProps {
  isOpen: boolean;
  selection: RichEditorSelectionState;
  command: (name: string, payload?: Fields) => void;
  onClose: () => void;
}

const check = <Icon name="checkmark" size={20} color="accent" />;

export function FontSheet({ isOpen, selection, command, onClose }: SheetProps) {
  // `includes` compares by reference, so a row is checked only if `namedFonts` hands back the
  // catalog's own objects, not copies.
  const named = namedFonts(fontTextOf(selection));
  return (
    <Sheet visible={isOpen} title="Font" padded={false} onClose={onClose}>
      {ORVANTA_FONT_CATALOG.map((font, index) => (
        <ListRow
          inset
          key={font.id}
          title={font.name}
          note={font.category}
          separator={index > 0}
          trailing={named.includes(font) && check}
          onPress={() => {
            command('setFontFamily', { fontFamily: font.name });
            onClose();
          }}
        />
      ))}
    </Sheet>
  );
}

export const usualTextColor = '#F4F8FC';

/**
 * Each value is also the React key of its swatch, so a colour may appear only once.
 */
const textColors = [
  usualTextColor,
  '#132033',
  '#087F8C',
  '#00AEEF',
  '#1769FF',
  '#4338CA',
  '#7C3AED',
  '#C026D3',
  '#E11D48',
  '#DC2626',
  '#EA580C',
  '#CA8A04',
  '#16A34A',
  '#0F766E',
  '#64748B',
  '#000000',
];

export function ColorSheet({ isOpen, selection, command, onClose }: SheetProps) {
  // Both sides are lowercased, so a selection of "#00aeef" still marks '#00AEEF'. A missing or
  // empty colour counts as the usual one. A colour written another way, such as rgb(), marks no
  // swatch.
  const current = (selection.color || usualTextColor).toLowerCase();
  return (
    <Sheet visible={isOpen} title="Text color" onClose={onClose}>
      <View style={styles.colors}>
        {textColors.map((color) => (
          <ColorChoice
            key={color}
            color={color}
            label={`Text color ${color}`}
            isActive={color.toLowerCase() === current}
            onPress={() => {
              command('setColor', { color });
              onClose();
            }}
          />
        ))}
      </View>
    </Sheet>
  );
}

/**
 * `as const` keeps each `state` a literal type, which lets `selection[state]` below type-check.
 */
const lists = [
  { title: 'Bulleted list', state: 'bulletList', command: 'toggleBulletList' },
  { title: 'Numbered list', state: 'orderedList', command: 'toggleOrderedList' },
] as const;

export const ListSheet = ({ isOpen, selection, command, onClose }: SheetProps) => (
  <Sheet visible={isOpen} title="Lists" padded={false} onClose={onClose}>
    {lists.map(({ title, state, command: toggle }) => (
      <ListRow
        inset
        key={state}
        title={title}
        trailing={selection[state] === true && check}
        onPress={() => {
          command(toggle);
          onClose();
        }}
      />
    ))}
  </Sheet>
);

const styles = StyleSheet.create({
  colors: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
});

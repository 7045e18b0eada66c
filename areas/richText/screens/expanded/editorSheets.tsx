/*
 * Shows the sheet for the font, size, colour, highlight or link of the selection. EditorSheet
 * picks the title and the content by kind, and passes on the editor, the shared texts and the
 * close call. A choice sends one command to the editor and then closes the sheet, while typing
 * only writes to the texts, as a full copy with one field changed.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { Icon } from '@/ui/Icon';
import { ListRow } from '@/ui/ListRow';
import { SearchField } from '@/ui/SearchField';
import { SectionLabel } from '@/ui/SectionLabel';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { spacing, ThemeColors, useColors } from '@/ui/theme';
import { ORVANTA_FONT_CATALOG, type OrvantaFont } from '../../document/fonts';
import { currentFontName } from '../../editor/currentFont';
import { Highlights, TextColors } from './colorSheets';
import type { EditorSheetKind } from './editorTool';
import type { SheetContentProps } from './sheetTexts';
import { ToolField } from './ToolField';

const titles: Record<EditorSheetKind, string> = {
  font: 'Font',
  size: 'Font size',
  color: 'Text color',
  highlight: 'Highlight',
  link: 'Link',
};

interface EditorSheetProps extends SheetContentProps {
  /**
   * Null hides the sheet. It decides nothing about the content.
   */
  openSheet: EditorSheetKind | null;
  /** The one that shows while it slides away. */
  shownSheet: EditorSheetKind;
}

export function EditorSheet({ openSheet, shownSheet, ...props }: EditorSheetProps) {
  // Looked up by shownSheet because openSheet is already null while the sheet closes, and would
  // find no title or content. The contents table stands further down, which works since it is read
  // on rendering, after the module has loaded.
  const Content = contents[shownSheet];
  return (
    <Sheet visible={openSheet !== null} title={titles[shownSheet]} onClose={props.onClose}>
      <Content {...props} />
    </Sheet>
  );
}

/** Fonts whose name or category holds the words, under their categories. */
function findFonts(query: string): Map<string, OrvantaFont[]> {
  // ' Sans ' finds the same fonts as 'sans'. A blank query is part of every text, so it lists the
  // whole catalog.
  const wanted = query.trim().toLowerCase();
  // A Map keeps the order in which its keys were first set, so categories follow their first match
  // in the catalog, and one without a match gets no heading.
  const groups = new Map<string, OrvantaFont[]>();
  for (const font of ORVANTA_FONT_CATALOG) {
    const isFound = [font.name, font.category].some((text) => text.toLowerCase().includes(wanted));
    if (isFound) groups.set(font.category, [...(groups.get(font.category) ?? []), font]);
  }
  return groups;
}

function Fonts({ editor, texts, onTextsChange, onClose }: SheetContentProps) {
  // The search field alone gets a copy of these with surface replaced by raised; the rows below
  // stay outside that override.
  const colors = useColors();
  const current = currentFontName(editor.selection);
  return (
    <>
      <ThemeColors value={{ ...colors, surface: colors.raised }}>
        <SearchField
          placeholder="Search fonts"
          value={texts.fontQuery}
          onChangeText={(fontQuery) => onTextsChange({ ...texts, fontQuery })}
        />
      </ThemeColors>
      {[...findFonts(texts.fontQuery)].map(([category, fonts]) => (
        <View key={category}>
          <SectionLabel>{category}</SectionLabel>
          {fonts.map(({ id, name, embedded }) => (
            <ListRow
              inset
              key={id}
              title={name}
              note={embedded ? 'Included in Orvanta' : 'System fallback'}
              trailing={name === current && <Icon name="checkmark" size={20} color="accent" />}
              onPress={() => {
                editor.command('setFontFamily', { fontFamily: name });
                onClose();
              }}
            />
          ))}
        </View>
      ))}
    </>
  );
}

const FONT_SIZE_CHOICES = [8, 9, 10, 11, 12, 14, 16, 18, 20, 22, 24, 28, 32, 36, 48, 60, 72];

/** In whole points; 16 where the editor names none. */
export function currentFontSize(fontSize = ''): number {
  // parseFloat drops the unit, so '18.6px' gives 19. Text without a leading number gives NaN, and
  // both NaN and 0 fall back to 16.
  const size = Math.round(parseFloat(fontSize)) || 16;
  // The bounds are the first and last of FONT_SIZE_CHOICES, so '100px' gives 72.
  return Math.min(Math.max(size, 8), 72);
}

function Sizes({ editor, onClose }: SheetContentProps) {
  // A size between the choices, such as 13, leaves all chips unselected.
  const current = currentFontSize(editor.selection.fontSize);
  return (
    <View style={styles.choices}>
      {FONT_SIZE_CHOICES.map((size) => (
        <Chip
          key={size}
          label={String(size)}
          selected={size === current}
          onPress={() => {
            editor.command('setFontSize', { fontSize: `${size}px` });
            onClose();
          }}
        />
      ))}
    </View>
  );
}

function LinkEntry({ editor, texts, onTextsChange, onClose }: SheetContentProps) {
  // The check and the command use the trimmed address, while the field keeps the text just as it
  // was typed. Apply stays disabled until the address starts with http:, https:, mailto: or tel:,
  // in either case, so 'example.com' alone isn't accepted.
  const href = texts.linkDraft.trim();
  // Both buttons end here. The draft isn't cleared, so it is still in the field the next time.
  const finish = (command: string, payload?: { href: string }) => {
    editor.command(command, payload);
    onClose();
  };
  return (
    <>
      <SectionLabel>URL</SectionLabel>
      <View style={styles.entry}>
        <ToolField
          placeholder="https://example.com"
          accessibilityLabel="URL"
          keyboardType="url"
          value={texts.linkDraft}
          onChangeText={(linkDraft) => onTextsChange({ ...texts, linkDraft })}
        />
      </View>
      <View style={styles.entry}>
        <Button
          compact
          kind="quiet"
          label="Remove link"
          onPress={() => finish('unsetLink')}
          style={styles.half}
        />
        <Button
          compact
          label="Apply link"
          disabled={!/^(https?|mailto|tel):/i.test(href)}
          onPress={() => finish('setLink', { href })}
          style={styles.half}
        />
      </View>
      <Text variant="note" color="mutedText">
        Applies to the selected text; when the caret is inside an existing link, it edits that link.
      </Text>
    </>
  );
}

const contents: Record<EditorSheetKind, (props: SheetContentProps) => React.ReactNode> = {
  font: Fonts,
  size: Sizes,
  color: TextColors,
  highlight: Highlights,
  link: LinkEntry,
};

const styles = StyleSheet.create({
  choices: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  entry: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  half: { flex: 1 },
});

/*
 * Shows five counts of the document and the fields for finding and replacing words. The typed
 * texts belong to the parent: each change goes up as a whole new `search` and comes back as a
 * prop. Finding and replacing are sent as commands through `editor`, and the history tools stand
 * below them.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import type { DocumentStats } from '../../document/documentStats';
import { type ExpandedEditor } from './editorTool';
import { historyTools } from './expandedTools';
import { ToolField } from './ToolField';
import { Tools } from './ToolRow';

/**
 * TabTools builds its remembered entries on this type, so a field added here is also needed in the
 * first values of those entries.
 */
export interface SearchTexts {
  findQuery: string;
  replacementText: string;
}

interface ReviewToolsProps {
  editor: ExpandedEditor;
  stats: DocumentStats;
  search: SearchTexts;
  /**
   * Receives both texts at a time, the edited one and the other unchanged.
   */
  onSearchChange: (search: SearchTexts) => void;
}

/** What the document amounts to, and finding words in it. */
export function ReviewTools({ editor, stats, search, onSearchChange }: ReviewToolsProps) {
  const { findQuery, replacementText } = search;
  // Commands use the trimmed words, while the field keeps what was typed: " cat " is searched as
  // "cat". Blanks alone leave nothing, and then no command is sent.
  const query = findQuery.trim();
  // One function for both buttons; `all` tells them apart. The replacement goes out untrimmed, so
  // spaces at its ends are kept.
  const replace = (all: boolean) => {
    if (query) editor.command('replaceText', { query, replacement: replacementText, all });
  };
  // The keys double as captions, and their order is the order on the screen. Headings count as
  // paragraphs here: 5 paragraphs and 2 headings show as 7.
  const figures = {
    words: stats.words,
    characters: stats.characters,
    paragraphs: stats.paragraphs + stats.headings,
    tables: stats.tables,
    images: stats.images,
  };
  return (
    <View style={styles.tools}>
      <View style={styles.line}>
        {Object.entries(figures).map(([name, figure]) => (
          <View key={name} style={styles.figure}>
            <Text variant="strong" numberOfLines={1} adjustsFontSizeToFit>
              {figure}
            </Text>
            <Text variant="caption" color="mutedText" numberOfLines={1} style={styles.name}>
              {name}
            </Text>
          </View>
        ))}
      </View>
      <View style={styles.line}>
        <ToolField
          placeholder="Find"
          value={findQuery}
          onChangeText={(text) => onSearchChange({ ...search, findQuery: text })}
        />
        <Button
          compact
          kind="quiet"
          label="Find next"
          onPress={() => {
            // The same guard as in `replace`, for a field that is empty or holds blanks alone.
            if (query) editor.command('findText', { query });
          }}
        />
      </View>
      <View style={styles.line}>
        <ToolField
          placeholder="Replace with"
          value={replacementText}
          onChangeText={(text) => onSearchChange({ ...search, replacementText: text })}
        />
        <Button compact kind="quiet" label="Replace" onPress={() => replace(false)} />
        <Button compact kind="quiet" label="Replace all" onPress={() => replace(true)} />
      </View>
      <View style={styles.line}>
        <Icon name="checkmark" size={16} color="mutedText" />
        <Text variant="caption" color="mutedText" style={styles.note}>
          Spellcheck enabled through the editor/browser text service.
        </Text>
        <Tools tools={historyTools} editor={editor} />
      </View>
    </View>
  );
}

/**
 * `flex: 1` with `minWidth: 0` gives the five figures equal widths whatever their content, so a
 * long number is made to fit its column instead of widening it.
 */
const styles = StyleSheet.create({
  tools: { gap: spacing.small, paddingHorizontal: spacing.snug, paddingVertical: spacing.tiny },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  figure: { flex: 1, minWidth: 0, alignItems: 'center' },
  // The longest of them has to fit beside four others.
  name: { fontSize: 10 },
  note: { flex: 1 },
});

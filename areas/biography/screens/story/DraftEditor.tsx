/*
 * Lets the owner change the words of a draft before saving them as a new one. The fields hold no
 * state of their own: each keystroke goes into the edit object in the composer's store and comes
 * back through the edit prop. The short introduction is written directly, whereas the long text
 * goes through updateSection, which works on whichever section is selected.
 */
import { StyleSheet, View } from 'react-native';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Chip } from '@/ui/Chip';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import type { Composer, Edit } from '../../story/composer';
import {
  cancelEditing,
  fullTextOf,
  saveEdition,
  selectSection,
  updateSection,
} from '../../story/steps';

interface DraftEditorProps {
  composer: Composer;
  edit: Edit;
}

/** Changes the words of a draft: of one section, or of all. */
export function DraftEditor({ composer, edit }: DraftEditorProps) {
  const { isBusy } = useTaskOf(composer.tasks);
  // The short introduction is saved by spreading this edit and replacing shortText, which leaves
  // the sections and the selection as they were.
  const { sections, section, shortText } = edit;
  // Compared with undefined because 0 is a valid selection: it is the first section, whose chip
  // reads 'Section 1'. Without a selection, the long field shows the text that fullTextOf makes of
  // the edit; with section 1 it shows sections[1], and the chip 'Section 2' is marked.
  const isWhole = section === undefined;
  return (
    <View style={styles.editor}>
      <Text variant="strong">Edit short introduction</Text>
      <TextField
        hidesLabel
        multiline
        label="Edit short biography"
        value={shortText}
        onChangeText={(typed) => composer.store.setState({ edit: { ...edit, shortText: typed } })}
      />
      <Text variant="strong">Edit full biography</Text>
      <Text variant="note" color="mutedText">
        Edit the entire biography below, or select a paragraph to work on one section.
      </Text>
      <View style={styles.chips}>
        {sections.map((_section, index) => (
          <Chip
            key={index}
            label={`Section ${index + 1}`}
            selected={index === section}
            onPress={() => selectSection(composer, index)}
          />
        ))}
      </View>
      <TextField
        hidesLabel
        multiline
        label={isWhole ? 'Edit full biography' : 'Edit selected biography section'}
        value={isWhole ? fullTextOf(edit) : sections[section]}
        onChangeText={(typed) => updateSection(composer, typed)}
        style={styles.long}
      />
      <Text variant="note" color="mutedText">
        Formatting and punctuation can be saved directly. For new qualifications, employers, awards
        or other material changes, update the underlying Mirel facts and regenerate. AI rewrites
        remain unavailable until the model upgrade.
      </Text>
      <Button
        label="Save as new unpublished draft"
        busy={isBusy}
        onPress={() => void saveEdition(composer)}
      />
      <Button compact kind="link" label="Cancel editing" onPress={() => cancelEditing(composer)} />
    </View>
  );
}

const styles = StyleSheet.create({
  editor: { gap: spacing.snug },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small, rowGap: 10 },
  long: { minHeight: 200 },
});

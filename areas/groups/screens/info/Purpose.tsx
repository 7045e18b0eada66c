/*
 * Shows why a group exists in a card that swaps its text for an editor in place. The text is read
 * from the group's store and an edit goes out through saveGroupPurpose, so the card has no copy of
 * its own: after a save it shows whatever groupInfo then holds. The only local state is whether
 * the editor is open, and TextEditor ends that through onClose after a save or a cancel.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { saveGroupPurpose } from '../../info/editing';
import { isManager } from '../../openGroup';
import { useGroup, useOpenGroup } from './groupContext';
import { TextEditor } from './TextEditor';

/** What the group is for. */
export function Purpose() {
  const group = useOpenGroup();
  const canChange = useGroup(isManager);
  const info = useGroup((state) => state.groupInfo);
  // Using || lets an empty purpose fall back to the description, which ?? would not. The trim
  // matters beyond looks: TextEditor compares the trimmed input with this value to tell whether
  // anything was changed.
  const purpose = (info?.purpose || info?.description || '').trim();
  const [isEditing, setEditing] = useState(false);
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <View style={styles.words}>
          <SectionLabel>GROUP PURPOSE</SectionLabel>
          <Text variant="note" color="mutedText">
            Why this group exists and what members should use it for.
          </Text>
        </View>
        {canChange && !isEditing && (
          <IconButton
            icon="create-outline"
            label="Edit the purpose"
            size={20}
            onPress={() => setEditing(true)}
          />
        )}
      </View>
      {isEditing ? (
        <TextEditor
          multiline
          label="Group purpose"
          placeholder="Describe the purpose of this group"
          initial={purpose}
          maxLength={500}
          saveLabel="Save Purpose"
          failure="Could not update the group purpose."
          onSave={(text) => saveGroupPurpose(group, text)}
          onClose={() => setEditing(false)}
        />
      ) : (
        <Text color={purpose ? 'text' : 'mutedText'}>
          {purpose || 'No purpose has been added yet.'}
        </Text>
      )}
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  head: { flexDirection: 'row', alignItems: 'center' },
  words: { flex: 1 },
});

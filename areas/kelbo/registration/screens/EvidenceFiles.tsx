/*
 * Lists the files already attached to one place of a registration and offers the buttons that
 * attach more. Neither component keeps state: the list is drawn from the records passed in, and a
 * press only hands the chosen source to the caller. A new file therefore shows once the caller
 * passes an updated `files`.
 */
import { StyleSheet, View } from 'react-native';

import type { RegistrationEvidence } from '@/contract/kelbo/registration';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import type { EvidenceSource } from '../evidence';

/**
 * Wording for states other than `received_unreviewed`. A state without an entry is shown as its
 * raw value instead of being hidden.
 */
const states: Record<string, string> = { awaiting_upload: 'Upload not confirmed' };

interface EvidenceFilesProps {
  files: readonly RegistrationEvidence[];
  /** What is said of a file that the server has. */
  received: string;
}

/** The files that one place of a registration holds. */
export function EvidenceFiles({ files, received }: EvidenceFilesProps) {
  const colors = useColors();
  return files.map(({ id, original_name, upload_state }) => {
    // Only this exact state gets the caller's `received` wording and the accent colour; any other
    // is drawn as pending.
    const isReceived = upload_state === 'received_unreviewed';
    return (
      <View key={id} style={[styles.file, { backgroundColor: colors.raised }]}>
        <Text variant="label">{original_name}</Text>
        <Text variant="note" color={isReceived ? 'accent' : 'pending'}>
          {isReceived ? received : (states[upload_state] ?? upload_state)}
        </Text>
      </View>
    );
  });
}

interface AddEvidenceProps {
  /** What the file is for, as there are several places. */
  subject: string;
  disabled: boolean;
  onAdd: (source: EvidenceSource) => void;
}

/**
 * The order here is the order of the buttons. Each source also serves as the React key, so it may
 * appear only once.
 */
const sources: [source: EvidenceSource, label: string][] = [
  ['document', 'Choose document'],
  ['camera', 'Camera'],
  ['gallery', 'Gallery'],
];

export const AddEvidence = ({ subject, disabled, onAdd }: AddEvidenceProps) => (
  <View style={styles.buttons}>
    {sources.map(([source, label]) => (
      <Button
        key={source}
        compact
        kind="outlined"
        label={label}
        accessibilityLabel={`${label}: ${subject}`}
        disabled={disabled}
        onPress={() => onAdd(source)}
        style={styles.button}
      />
    ))}
  </View>
);

const styles = StyleSheet.create({
  file: { paddingVertical: 10, paddingHorizontal: spacing.snug, borderRadius: radii.small },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.small },
  // All three fit beside each other on a narrow phone.
  button: { flexGrow: 1, paddingHorizontal: spacing.small },
});

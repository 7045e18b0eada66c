import { StyleSheet, View } from 'react-native';

import { Button } from '../Button';
import { IntoView } from '../ShowPart';
import { Text } from '../Text';
import { radii, spacing, useColors } from '../theme';

interface ConfirmationProps {
  /** What the person agrees to, as a sentence. */
  sentence: string;
  /** Exactly what is signed, paid or removed. */
  subject?: string;
  /** On the button. */
  action: string;
  /** For what takes something away. */
  isDangerous?: boolean;
  isBusy?: boolean;
  /** It has become too late to confirm. */
  isDisabled?: boolean;
  /** On the button that leaves all as it is. */
  cancelLabel?: string;
  onConfirm: () => void;
  onCancel: () => void;
}

/** Asks again, in place, before a step that can't be taken back. */
export function Confirmation({
  sentence,
  subject,
  action,
  isDangerous = false,
  isBusy = false,
  isDisabled = false,
  cancelLabel = 'Cancel',
  onConfirm,
  onCancel,
}: ConfirmationProps) {
  const colors = useColors();
  return (
    <IntoView
      accessibilityLiveRegion="polite"
      style={[styles.box, { backgroundColor: colors.raised }]}
    >
      <View style={styles.words}>
        <Text>{sentence}</Text>
        {Boolean(subject) && (
          <Text variant="note" color="mutedText">
            {subject}
          </Text>
        )}
      </View>
      <Button
        kind={isDangerous ? 'danger' : 'filled'}
        label={action}
        busy={isBusy}
        disabled={isDisabled}
        onPress={onConfirm}
      />
      <Button compact kind="outlined" label={cancelLabel} disabled={isBusy} onPress={onCancel} />
    </IntoView>
  );
}

const styles = StyleSheet.create({
  box: { gap: spacing.small, padding: 14, borderRadius: radii.medium },
  words: { gap: spacing.tiny, marginBottom: 6 },
});

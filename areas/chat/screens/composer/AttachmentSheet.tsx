import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { SectionLabel } from '@/ui/SectionLabel';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { radii, spacing, type tints, useColors } from '@/ui/theme';

interface AttachmentKind {
  label: string;
  icon: IconName;
  tint: keyof typeof tints;
}

const kinds: AttachmentKind[] = [
  { label: 'Photos', icon: 'images-outline', tint: 'blue' },
  { label: 'Camera', icon: 'camera-outline', tint: 'sage' },
  { label: 'Video', icon: 'videocam-outline', tint: 'mauve' },
  { label: 'Audio', icon: 'musical-notes-outline', tint: 'sand' },
  { label: 'Document', icon: 'document-text-outline', tint: 'slate' },
  { label: 'Location', icon: 'location-outline', tint: 'rose' },
];

interface AttachmentSheetProps {
  isOpen: boolean;
  onClose: () => void;
}

/** Lists the kinds of attachments. All are disabled until the app can send them. */
export function AttachmentSheet({ isOpen, onClose }: AttachmentSheetProps) {
  const colors = useColors();
  return (
    <Sheet visible={isOpen} title="Send Media" onClose={onClose}>
      <SectionLabel>Choose Type</SectionLabel>
      <View style={styles.kinds}>
        {kinds.map(({ label, icon, tint }) => (
          <View
            key={label}
            accessible
            role="button"
            aria-disabled
            aria-label={label}
            style={[styles.kind, { backgroundColor: colors.raised }]}
          >
            <IconTile round icon={icon} tint={tint} size={48} />
            <Text variant="label" color="disabledText" maxFontSizeMultiplier={1.3}>
              {label}
            </Text>
          </View>
        ))}
      </View>
      <Text variant="note" color="mutedText" style={styles.note}>
        Attachments come with a later version.
      </Text>
      <Button kind="quiet" label="Cancel" onPress={onClose} />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  kinds: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  kind: {
    flexGrow: 1,
    flexBasis: '30%',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.small,
    minHeight: 104,
    borderRadius: radii.large,
  },
  note: { textAlign: 'center' },
});

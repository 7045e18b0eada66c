/*
 * Offers the kinds of things that can be sent and starts the picker for the chosen one. A table
 * pairs each tile's looks with its picker, and the sheet draws whatever the table holds. The
 * pickers get the open chat and do the rest themselves; only their failures come back here.
 */
import { StyleSheet, View } from 'react-native';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { reasonOf } from '@/server/requestErrors';
import { Button } from '@/ui/Button';
import type { IconName } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { SectionLabel } from '@/ui/SectionLabel';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { radii, spacing, type tints, useColors } from '@/ui/theme';
import type { ChatSession } from '../..';
import {
  doPickAudio,
  doPickCamera,
  doPickDocument,
  doPickGalleryPhoto,
  doPickGalleryVideo,
  doShareLocation,
} from '../../media/pickAttachment';
import { useChatScreen } from '../chatContext';

/**
 * To add a kind, add an entry to the table; the sheet needs no change. A picker reports failure by
 * rejecting its promise.
 */
interface AttachmentKind {
  label: string;
  icon: IconName;
  tint: keyof typeof tints;
  pick: (chat: ChatSession) => Promise<void>;
}

/**
 * The tiles appear in this order. The label is the tile's text, its key in the list and the title
 * of the alert on failure, so no two may be the same.
 */
const kinds: AttachmentKind[] = [
  { label: 'Photos', icon: 'images-outline', tint: 'blue', pick: doPickGalleryPhoto },
  { label: 'Camera', icon: 'camera-outline', tint: 'sage', pick: doPickCamera },
  { label: 'Video', icon: 'videocam-outline', tint: 'mauve', pick: doPickGalleryVideo },
  { label: 'Audio', icon: 'musical-notes-outline', tint: 'sand', pick: doPickAudio },
  { label: 'Document', icon: 'document-text-outline', tint: 'slate', pick: doPickDocument },
  { label: 'Location', icon: 'location-outline', tint: 'rose', pick: doShareLocation },
];

interface AttachmentSheetProps {
  isOpen: boolean;
  onClose: () => void;
}

export function AttachmentSheet({ isOpen, onClose }: AttachmentSheetProps) {
  const colors = useColors();
  // Throws outside an open chat, so the sheet has to be drawn within the chat screen's context.
  const { chat } = useChatScreen();
  return (
    <Sheet visible={isOpen} title="Send Media" onClose={onClose}>
      <SectionLabel>Choose Type</SectionLabel>
      <View style={styles.kinds}>
        {kinds.map(({ label, icon, tint, pick }) => (
          <Touchable
            key={label}
            onPress={() => {
              // The sheet is told to close first and does not wait for the picker, which may take
              // as long as the user likes.
              onClose();
              // Without the catch, a failed pick would be an unhandled rejection and the user
              // would see nothing.
              pick(chat).catch((error) => brovikAlertAlert(label, reasonOf(error)));
            }}
            style={[styles.kind, { backgroundColor: colors.raised }]}
          >
            <IconTile round icon={icon} tint={tint} size={48} />
            <Text variant="label" maxFontSizeMultiplier={1.3}>
              {label}
            </Text>
          </Touchable>
        ))}
      </View>
      <Button kind="quiet" label="Cancel" onPress={onClose} />
    </Sheet>
  );
}

/**
 * A basis of 30% puts three tiles in a row, as a fourth would need 120%. Growing then fills what
 * the gaps leave, so six kinds make two even rows.
 */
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
});

/*
 * Shows a picked file in a sheet, with a caption field, until it is sent or cancelled. The store's
 * pending media decides whether the sheet is visible, while a local copy decides what it displays.
 * Sending first moves the editor's caption into the store, then starts the upload and scrolls to
 * the newest message.
 */
import { Image } from 'expo-image';
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import { VideoFrame } from '@/platform/media/VideoFrame';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Icon } from '@/ui/Icon';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { radii, spacing, useColors } from '@/ui/theme';
import { useKeyboardShown } from '@/ui/useKeyboardShown';
import type { PendingMedia } from '../../chat.types';
import { formatAttachmentSize } from '../../media/attachment';
import { dismissPendingMedia, sendPendingMedia } from '../../sending/sendMedia';
import { useChat, useChatScreen } from '../chatContext';
import { CaptionField } from './CaptionField';

/**
 * Keyed by media type, so a new type needs a title here too.
 */
const titles = { image: 'Send image', video: 'Send video', audio: 'Send audio', file: 'Document' };

/** What was picked, until it is sent with its caption or discarded. */
export function MediaCaptionScreen() {
  const { chat, scrollToLatest } = useChatScreen();
  const pending = useChat((state) => state.pendingMedia);
  const editor = useRef<RichComposerHandle>(null);
  // The sheet keeps its content while it slides out.
  const [shown, setShown] = useState(pending);
  // A new pick replaces the copy, but null doesn't: pendingMedia turning null hides the sheet
  // while the file can still be drawn.
  if (pending && pending !== shown) setShown(pending);
  // Nothing has been picked since this was mounted, so there is no sheet to render yet.
  if (!shown) return null;

  const dismiss = () => dismissPendingMedia(chat);
  // The caption must be in the store before sendPendingMedia is called, as only the chat is passed
  // to it.
  const send = async () => {
    // The editor's last words may still be on their way here.
    const caption = await editor.current?.getSnapshot().catch(() => null);
    // Without an editor, or if its snapshot fails, the caption already in the store is kept and
    // the file is sent all the same.
    if (caption) {
      chat.store.setState({ captionText: caption.plainText, captionDocument: caption.document });
    }
    // Not awaited, so the list scrolls without waiting for the sending to finish.
    void sendPendingMedia(chat);
    scrollToLatest();
  };
  return (
    <Sheet visible={pending !== null} title={titles[shown.mediaType]} onClose={dismiss}>
      <PickedFile {...shown} />
      <CaptionField editor={editor} />
      <ButtonRow>
        <Button kind="quiet" label="Cancel" onPress={dismiss} />
        <Button
          label="Send"
          accessibilityLabel={shown.mediaType === 'file' ? 'Send document' : 'Send'}
          onPress={() => void send()}
        />
      </ButtonRow>
    </Sheet>
  );
}

/**
 * Images and videos get a preview with a single line for the name, or the address if the name is
 * empty. Other types get a card with icon, ending, name and size.
 */
function PickedFile({ asset, mediaType }: PendingMedia) {
  const colors = useColors();
  const { uri, name, size } = asset;
  // Above the keyboard there is room for the caption and the buttons, but not for a large picture too.
  const isTyping = useKeyboardShown();
  if (mediaType === 'image' || mediaType === 'video') {
    // The preview is 240 high, and 96 while the keyboard is shown.
    return (
      <>
        <View
          style={[styles.picture, { height: isTyping ? 96 : 240, backgroundColor: colors.raised }]}
        >
          {mediaType === 'image' ? (
            <Image source={uri} contentFit="contain" style={StyleSheet.absoluteFill} />
          ) : (
            <VideoFrame address={uri} />
          )}
        </View>
        <Text variant="note" color="mutedText" numberOfLines={1}>
          {name || uri}
        </Text>
      </>
    );
  }
  // The part after the last dot, at most five characters: "report.pdf" gives "pdf" and the badge
  // PDF, "site.webmanifest" gives "webma" and WEBMA. A name that ends in a dot leaves nothing, and
  // the badge falls back to FILE.
  const ending = name.slice(name.lastIndexOf('.') + 1).slice(0, 5);
  return (
    <View style={[styles.file, { backgroundColor: colors.raised }]}>
      <Icon
        name={mediaType === 'audio' ? 'musical-notes-outline' : 'document-text-outline'}
        size={40}
        color="softText"
      />
      <Badge label={ending.toUpperCase() || 'FILE'} />
      <Text variant="strong" numberOfLines={3} style={styles.name}>
        {name}
      </Text>
      <Text variant="note" color="mutedText">
        {formatAttachmentSize(size) || 'Document ready to send'}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  picture: { borderRadius: radii.large, overflow: 'hidden' },
  file: {
    alignItems: 'center',
    gap: spacing.small,
    padding: spacing.large,
    borderRadius: radii.large,
  },
  name: { maxWidth: 330, textAlign: 'center' },
});

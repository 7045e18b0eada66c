/*
 * Lets a person write a message and passes it on for sending. The document lives in the chat's
 * store, and a plain field, an inline rich editor or the full-screen editor is put in front of it.
 * The rich editor can be ahead of the store, so its snapshot is written there before a message is
 * sent or the full-screen editor opens. A picture pasted into the plain field is held back until
 * the rich editor reports that it is ready. While a voice note is being recorded, the recorder bar
 * takes the place of all this.
 */
import { type Ref, useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { Keyboard, Platform, StyleSheet, type TextInput, View } from 'react-native';

import { hasRenderableOrvantaRichContent, isPlainDocument } from '@/areas/richText';
import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import { loadEditorPage } from '@/areas/richText/editor/editorPage';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { onPastedPicture } from '@/platform/touch/pastedPicture';
import { SendButton } from '@/ui/SendButton';
import { spacing, useColors } from '@/ui/theme';
import { clearFirstUnread, sendText } from '../..';
import { useChat, useChatScreen } from '../chatContext';
import { useIsSlow } from '../useIsSlow';
import { ComposerTools } from './ComposerTools';
import { ExpandedEditor } from './ExpandedEditor';
import { hasOwnKeyboard, PlainField } from './PlainField';
import { RecorderBar } from './RecorderBar';
import { RichField } from './RichField';
import { useAddPicture } from './useAddPicture';
import { useRichField } from './useRichField';

export interface ComposerHandle {
  focus: () => void;
}

/**
 * Where the next message is written: in a plain field until somebody wants formatting, then in the
 * editor for it. Both hold the same document.
 */
export function Composer({ ref }: { ref: Ref<ComposerHandle> }) {
  const colors = useColors();
  const { chat, scrollToLatest } = useChatScreen();
  const isEmpty = useChat(({ document }) => !hasRenderableOrvantaRichContent(document));
  // A formatted document belongs in the rich editor: the plain field is locked for it, unless that
  // editor has failed.
  const isPlain = useChat(({ document }) => isPlainDocument(document));
  const isSending = useChat((state) => state.sending);
  // Direct chats never wait here; a group does until its chat key is ready.
  const isPreparing = useChat((state) => chat.isGroup && !state.chatKeyReady);
  const isMember = useChat((state) => state.membershipChecked);
  const isSlow = useIsSlow();
  // The lock and the "Preparing" placeholder are held back until the wait counts as slow, but
  // sending is blocked from the start.
  const isWaiting = isPreparing && isSlow;
  const recording = useChat((state) => state.voiceRecording);
  const [isExpanded, setExpanded] = useState(false);
  // Two editors at once would be one page too many.
  const rich = useRichField(!isExpanded && !isPlain);
  const { isReady } = rich;
  const field = useRef<TextInput>(null);
  const editor = useRef<RichComposerHandle>(null);
  const expandedEditor = useRef<RichComposerHandle>(null);
  // Passed as a function, so the target is looked up at the time of use: the full-screen editor
  // while it is mounted, otherwise the inline one.
  const pictures = useAddPicture(() => expandedEditor.current ?? editor.current);
  /** A picture that needs the other editor. */
  const [pasted, setPasted] = useState<[dataUri: string, mimeType: string] | null>(null);
  // A ref and not state, because a second press can come before the next render and must see the
  // change at once.
  const isTaken = useRef(false);
  // A file on its way has its own message; pictures within the text must be there first.
  const canSend = !isEmpty && !isSending && !isPreparing && !pictures.uploading;

  useImperativeHandle(ref, () => ({
    // Whichever of the two is ready for writing gets the focus. Without a dependency list the
    // handle is renewed after each render, so it follows the switch.
    focus: () => (rich.isReady ? editor : field).current?.focus(),
  }));

  /** The editor's last words may still be on their way here. */
  const takeSnapshot = useCallback(async () => {
    // Without a ready rich editor there is nothing to fetch, and the store stays as it is.
    if (!isReady) return;
    try {
      // With no editor mounted the result is undefined, and the empty object leaves the store
      // unchanged. A rejected snapshot is logged and not thrown, so sending goes on with the
      // document last synchronized.
      chat.store.setState((await editor.current?.getSnapshot()) ?? {});
    } catch (error) {
      console.warn(
        '[ChatView] rich editor snapshot unavailable; using last synchronized document',
        error,
      );
    }
  }, [chat, isReady]);

  async function send() {
    // A second press must not find again what the first one is about to send.
    if (!canSend || isTaken.current) return;
    isTaken.current = true;
    await takeSnapshot();
    isTaken.current = false;
    clearFirstUnread(chat);
    scrollToLatest();
    void sendText(chat);
  }

  useEffect(
    () =>
      onPastedPicture((...picture) => {
        // The event isn't tied to a field, so pastes made while the plain field lacks the focus
        // are ignored here.
        if (!field.current?.isFocused()) return;
        // The plain field can't hold a picture. It is parked in state while rich mode is switched
        // on, and onReady below inserts it.
        setPasted(picture);
        chat.store.setState({ richMode: true });
      }),
    [chat],
  );

  useEffect(() => {
    // Ahead of its use, so that it opens without a connection too. Phones have it in the app.
    if (Platform.OS === 'web') loadEditorPage().catch(() => undefined);
  }, []);

  const expand = useCallback(async () => {
    try {
      // The page must be loaded before the editor opens; if that fails, the person sees an alert
      // and stays in the inline composer.
      await loadEditorPage();
    } catch {
      return brovikAlertAlert('No connection', 'Connect to open this page.');
    }
    // The full-screen editor starts from the store's document, so the inline editor's latest text
    // has to be there first.
    await takeSnapshot();
    Keyboard.dismiss();
    setExpanded(true);
  }, [takeSnapshot]);

  // This return has to stay below the hooks, which must run in the same order on each render.
  if (recording) return <RecorderBar recording={recording} />;
  const placeholder = isWaiting ? 'Preparing secure group chat…' : 'Message…';
  return (
    <View style={[styles.shell, { backgroundColor: colors.raised }]}>
      {!rich.isReady && (
        <PlainField
          ref={field}
          label={rich.hasFailed ? 'Emergency plain text composer' : 'Message'}
          placeholder={placeholder}
          editable={isMember && (isPlain || rich.hasFailed)}
          onSend={() => void send()}
        />
      )}
      {rich.isWanted && (
        <RichField
          editor={editor}
          placeholder={placeholder}
          isReady={rich.isReady}
          pictures={pictures}
          onExpand={() => void expand()}
          onReady={() => {
            // Asked before the state changes, because the plain field is unmounted once the editor
            // is ready and its focus would be lost.
            const wasWriting = hasOwnKeyboard || field.current?.isFocused();
            rich.setState('ready');
            if (wasWriting) editor.current?.focus();
            if (!pasted) return;
            // Cleared before the insertion, so that a later onReady doesn't add the same picture
            // twice.
            setPasted(null);
            void pictures.paste(...pasted);
          }}
          onFailure={(reason) => {
            console.warn('[ChatView] rich editor degraded safely', reason);
            rich.setState('failed');
          }}
        />
      )}
      <View style={styles.controls}>
        <ComposerTools uploading={pictures.uploading} onExpand={expand} />
        <SendButton
          disabled={!canSend}
          busy={isSending}
          icon={isWaiting ? 'lock-closed' : undefined}
          onPress={() => void send()}
        />
      </View>
      <ExpandedEditor
        editor={expandedEditor}
        visible={isExpanded}
        pictures={pictures}
        sendDisabled={!canSend}
        onClose={() => setExpanded(false)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  shell: { flexShrink: 1, borderRadius: 22 },
  controls: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 48,
    paddingHorizontal: spacing.tiny,
  },
});

import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Keyboard, StyleSheet, type TextInput, View } from 'react-native';
import { useStore } from 'zustand';

import { hasRenderableOrvantaRichContent, isPlainDocument } from '@/areas/richText';
import type { RichComposerHandle } from '@/areas/richText/editor/editorBridge';
import { keepsFocus } from '@/platform/touch/keepsFocus';
import { Icon } from '@/ui/Icon';
import { Spinner } from '@/ui/Spinner';
import { Touchable } from '@/ui/Touchable';
import { spacing, useColors } from '@/ui/theme';
import { clearFirstUnread, sendText } from '../..';
import { isUploadingTo, uploads } from '../../sending/uploads';
import { useChat, useChatScreen } from '../chatContext';
import { useIsSlow } from '../useIsSlow';
import { ComposerTools } from './ComposerTools';
import { ExpandedEditor } from './ExpandedEditor';
import { hasOwnKeyboard, PlainField } from './PlainField';
import { RecorderBar } from './RecorderBar';
import { RichField } from './RichField';
import { useAddPicture } from './useAddPicture';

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
  const isPlain = useChat(({ document }) => isPlainDocument(document));
  const isSending = useChat((state) => state.sending);
  const isPreparing = useChat((state) => chat.isGroup && !state.chatKeyReady);
  const isMember = useChat((state) => state.membershipChecked);
  const isSlow = useIsSlow();
  const isWaiting = isPreparing && isSlow;
  const recording = useChat((state) => state.voiceRecording);
  const pictures = useAddPicture();
  const [isExpanded, setExpanded] = useState(false);
  // Two editors at once would be one page too many.
  const rich = useRichField(!isExpanded && !isPlain);
  const field = useRef<TextInput>(null);
  const editor = useRef<RichComposerHandle>(null);
  const isUploading = useStore(uploads, (all) => isUploadingTo(chat.conversationId, all));
  const uploading = pictures.uploading || isUploading;
  const canSend = !isEmpty && !isSending && !isPreparing && !uploading;

  useImperativeHandle(ref, () => ({
    focus: () => (rich.isReady ? editor : field).current?.focus(),
  }));

  /** The editor's last words may still be on their way here. */
  async function takeSnapshot() {
    if (!rich.isReady) return;
    try {
      chat.store.setState((await editor.current?.getSnapshot()) ?? {});
    } catch (error) {
      console.warn('[OrvantaRTF] the editor did not answer in time', error);
    }
  }

  async function send() {
    if (!canSend) return;
    await takeSnapshot();
    clearFirstUnread(chat);
    scrollToLatest();
    void sendText(chat);
  }

  async function expand() {
    await takeSnapshot();
    Keyboard.dismiss();
    setExpanded(true);
  }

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
            const wasWriting = hasOwnKeyboard || field.current?.isFocused();
            rich.setState('ready');
            if (wasWriting) editor.current?.focus();
          }}
          onFailure={(reason) => {
            console.warn('[ChatView] rich editor degraded safely', reason);
            rich.setState('failed');
          }}
        />
      )}
      <View style={styles.controls}>
        <ComposerTools uploading={uploading} onExpand={() => void expand()} />
        <Touchable
          accessibilityLabel="Send message"
          aria-busy={isSending}
          disabled={!canSend}
          feedback="fade"
          hitSlop={spacing.tiny}
          onPress={() => void send()}
          {...keepsFocus}
          style={[styles.send, { backgroundColor: canSend ? colors.accent : colors.pressed }]}
        >
          {isSending ? (
            <Spinner size={18} color="mutedText" />
          ) : (
            <Icon
              name={isWaiting ? 'lock-closed' : 'arrow-up'}
              size={22}
              color={canSend ? 'onAccent' : 'disabledText'}
            />
          )}
        </Touchable>
      </View>
      <ExpandedEditor
        visible={isExpanded}
        pictures={pictures}
        sendDisabled={!canSend}
        onClose={() => setExpanded(false)}
      />
    </View>
  );
}

/**
 * Whether the editor for formatted text is there. It comes when it is needed and stays until the
 * composer shows something else; where it has failed, that is also when it is tried again.
 */
function useRichField(isFormatted: boolean) {
  const composerKey = useChat((state) => state.composerKey);
  const richMode = useChat((state) => state.richMode);
  const isNeeded = richMode || isFormatted;
  const [state, setState] = useState<'none' | 'loading' | 'ready' | 'failed'>('none');
  const [shownKey, setShownKey] = useState(composerKey);
  if (shownKey !== composerKey) {
    setShownKey(composerKey);
    if (!isNeeded || state === 'failed') setState('none');
  } else if (state === 'none' && isNeeded) setState('loading');
  return {
    isWanted: state === 'loading' || state === 'ready',
    isReady: state === 'ready',
    hasFailed: state === 'failed',
    setState,
  };
}

const styles = StyleSheet.create({
  shell: { flexShrink: 1, borderRadius: 22 },
  controls: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 48,
    paddingHorizontal: spacing.tiny,
  },
  send: {
    flexShrink: 0,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    marginLeft: 'auto',
    marginRight: 2,
    borderRadius: 20,
  },
});

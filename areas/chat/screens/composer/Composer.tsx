import { type Ref, useState } from 'react';
import { Platform, StyleSheet, TextInput, type TextInputKeyPressEvent, View } from 'react-native';

import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Spinner } from '@/ui/Spinner';
import { Touchable } from '@/ui/Touchable';
import { spacing, typeScale, useColors } from '@/ui/theme';
import { clearFirstUnread, handleTextChange, sendText } from '../..';
import { useChat, useChatScreen } from '../chatContext';
import { LaterButton } from '../LaterButton';
import { useIsSlow } from '../useIsSlow';
import { AttachmentSheet } from './AttachmentSheet';

/** A plain text field. What it sends is a rich document all the same. */
export function Composer({ ref }: { ref: Ref<TextInput> }) {
  const colors = useColors();
  const { chat, scrollToLatest } = useChatScreen();
  const text = useChat((state) => state.plainText);
  const isSending = useChat((state) => state.sending);
  const isPreparing = useChat((state) => chat.isGroup && !state.chatKeyReady);
  const isMember = useChat((state) => state.membershipChecked);
  const isSlow = useIsSlow();
  const isWaiting = isPreparing && isSlow;
  const canSend = text.trim() !== '' && !isSending && !isPreparing;

  function send() {
    if (!canSend) return;
    clearFirstUnread(chat);
    scrollToLatest();
    void sendText(chat);
  }

  return (
    <View style={[styles.shell, { backgroundColor: colors.raised }]}>
      <TextInput
        ref={ref}
        multiline
        autoFocus={hasOwnKeyboard}
        editable={isMember}
        accessibilityLabel="Message"
        placeholder={isWaiting ? 'Preparing secure group chat…' : 'Message…'}
        placeholderTextColor={colors.mutedText}
        selectionColor={colors.accent}
        submitBehavior="newline"
        value={text}
        onChangeText={(changed) => handleTextChange(chat, changed)}
        onKeyPress={(event) => {
          if (!isSendKey(event)) return;
          event.preventDefault();
          send();
        }}
        style={[styles.input, autoGrow, { color: colors.text }]}
      />
      <View style={styles.controls}>
        <Tools />
        <Touchable
          accessibilityLabel="Send message"
          aria-busy={isSending}
          disabled={!canSend}
          feedback="fade"
          hitSlop={spacing.tiny}
          onPress={send}
          {...keepFocus}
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
    </View>
  );
}

/** The other kinds of messages. Only the attachment sheet opens for now. */
function Tools() {
  const [toolsOpen, setToolsOpen] = useState(false);
  const [isAttaching, setAttaching] = useState(false);
  return (
    <>
      <IconButton
        style={styles.tool}
        icon={toolsOpen ? 'close' : 'add'}
        label={toolsOpen ? 'Hide message tools' : 'Show message tools'}
        size={26}
        color={toolsOpen ? 'accent' : 'mutedText'}
        onPress={() => setToolsOpen(!toolsOpen)}
      />
      <LaterButton style={styles.tool} icon="text" label="Show rich text formatting" size={20} />
      <LaterButton
        style={styles.tool}
        icon="expand"
        label="Open full screen rich text editor"
        size={20}
      />
      {toolsOpen && (
        <>
          <IconButton
            style={styles.tool}
            icon="attach"
            label="Attachments"
            size={22}
            color="mutedText"
            onPress={() => {
              setToolsOpen(false);
              setAttaching(true);
            }}
          />
          <LaterButton style={styles.tool} icon="mic" label="Record audio note" size={22} />
          <LaterButton
            style={styles.tool}
            icon="videocam-outline"
            label="Record video note"
            size={22}
          />
        </>
      )}
      <AttachmentSheet isOpen={isAttaching} onClose={() => setAttaching(false)} />
    </>
  );
}

const isInBrowser = Platform.OS === 'web';

/** True on computers: focus the field at once. On a phone the keyboard would cover the messages. */
const hasOwnKeyboard = isInBrowser && window.matchMedia('(hover: hover)').matches;

/** In a browser Enter sends, except with Shift and while an input method composes a word. */
function isSendKey({ nativeEvent }: TextInputKeyPressEvent): boolean {
  const { key, shiftKey, isComposing } = nativeEvent as Partial<KeyboardEvent>;
  return isInBrowser && key === 'Enter' && !shiftKey && !isComposing;
}

/** Pressing a button in a browser takes the focus from the field, which closes the keyboard. */
const keepFocus: object = isInBrowser
  ? { onMouseDown: (event: MouseEvent) => event.preventDefault() }
  : {};

/** Native fields grow by themselves. */
const autoGrow: object | null = isInBrowser ? { fieldSizing: 'content' } : null;

const { fontSize, lineHeight } = typeScale.body;

const styles = StyleSheet.create({
  shell: { flexShrink: 1, borderRadius: 22 },
  input: {
    flexShrink: 1,
    minHeight: 42,
    maxHeight: 168,
    paddingTop: 10,
    paddingBottom: 2,
    paddingHorizontal: spacing.medium,
    fontSize,
    lineHeight,
    // The shell around it is the field's frame.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  controls: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 48,
    paddingHorizontal: spacing.tiny,
  },
  // The narrowest phones have a little less room than all of them take.
  tool: { flexShrink: 1 },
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

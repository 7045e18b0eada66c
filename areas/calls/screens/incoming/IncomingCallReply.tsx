/*
 * Offers to answer a ringing caller with a message. The exported component decides whether writing
 * is possible at all, Reply keeps the panel and its draft, and useReply sends the message and then
 * ends the call. Ready replies and typed words take the same path through send, so trimming, ids
 * and errors work alike for both.
 */
import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';

import { findRefusal } from '@/areas/chat/sending/refusals';
import type { CallRecord } from '@/contract/calls';
import { randomUuid } from '@/platform/security/random';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { darkColors, radii, sizes, spacing } from '@/ui/theme';
import { maxReplyLength, sendIncomingCallReply } from '../../incoming/replyToCaller';
import { endAfterReply } from '../../incoming/turnAway';
import { isContact } from '../../phone/contactNames';
import { glass } from '../callColors';

/**
 * The texts serve as React keys too, so they must differ from each other.
 */
const readyReplies = ["I'm on another call", "I'll call you back"];

/** Members of a group call each other there without being contacts, who alone can write to each other. */
const mayWrite = ({ groupId, callerOvUserId }: CallRecord) => !groupId || isContact(callerOvUserId);

export function IncomingCallReply({ call }: { call: CallRecord }) {
  const { callerOvUserId: contactUid, calleeOvUserId: me } = call;
  // Starts as false, so the reply button shows at once and disappears only if the lookup finds a
  // refusal. Reply is unmounted then, together with any draft.
  const [isRefused, setRefused] = useState(false);
  useEffect(() => {
    // One of the two may have blocked the other: a group rings for both.
    void findRefusal({ me, contactUid }).then((refusal) => setRefused(refusal !== ''));
  }, [me, contactUid]);
  return mayWrite(call) && !isRefused ? <Reply call={call} /> : null;
}

/** Replies to a caller by message. The call ends when the message has been sent. */
function Reply({ call }: { call: CallRecord }) {
  // Open state, draft and problem live outside the card. Closing the panel therefore keeps the
  // draft for the next opening, and a problem stays visible below a closed panel.
  const [isOpen, setOpen] = useState(false);
  const [text, setText] = useState('');
  const { send, isSending, problem } = useReply(call);
  // Used for opening and closing alike. The keyboard is dismissed because the text field
  // disappears with the card.
  const toggle = () => {
    Keyboard.dismiss();
    setOpen(!isOpen);
  };
  return (
    <View style={styles.panel}>
      {isOpen && (
        <View style={styles.card}>
          <View style={styles.top}>
            <Text variant="strong">Reply to caller</Text>
            <IconButton icon="close" label="Close reply panel" size={20} onPress={toggle} />
          </View>
          {readyReplies.map((reply) => (
            <Touchable
              key={reply}
              disabled={isSending}
              onPress={() => void send(reply)}
              style={styles.ready}
            >
              <Text variant="note">{reply}</Text>
            </Touchable>
          ))}
          <TextField
            label="Message to incoming caller"
            placeholder="Write a message"
            value={text}
            maxLength={maxReplyLength}
            editable={!isSending}
            returnKeyType="send"
            onChangeText={setText}
            onSubmitEditing={() => void send(text)}
            right={
              <IconButton
                icon="arrow-up"
                label="Send reply to caller"
                color="accent"
                disabled={isSending || !text.trim()}
                onPress={() => void send(text)}
              />
            }
          />
        </View>
      )}
      {problem !== '' && (
        <Text
          variant="note"
          color="dangerText"
          accessibilityLiveRegion="polite"
          style={styles.problem}
        >
          {problem}
        </Text>
      )}
      <Button
        compact
        kind="quiet"
        icon="chatbubble-ellipses-outline"
        label="Reply with message"
        accessibilityLabel="Reply to incoming caller"
        busy={isSending}
        busyLabel="Sending reply…"
        onPress={toggle}
      />
    </View>
  );
}

/** Reuses the id for the same text, so that a repeated message reaches the caller only once. */
function useReply(call: CallRecord) {
  // The text tried last, with its id. The empty starting id is never sent, because send returns
  // early for an empty text.
  const [reply, setReply] = useState({ text: '', id: '' });
  const { isBusy: isSending, problem, run } = useTask('Message not confirmed. Please retry.');

  async function send(words: string): Promise<void> {
    // Trimmed before it is compared, so 'Hello ' after 'Hello' counts as the same message.
    const text = words.trim();
    // The keyboard's send key does not pass through the disabled state of the send button, so an
    // empty text and a second send are stopped here.
    if (!text || isSending) return;
    // If 'Hello' fails and is sent again, it keeps its id. If 'Later' is tried in between, 'Hello'
    // gets a new id afterwards, since only the last text is remembered.
    const current = reply.text === text ? reply : { text, id: randomUuid() };
    // Stored before the sending starts, so that a failed attempt leaves its id behind for the next
    // one.
    setReply(current);
    await run(async () => {
      await sendIncomingCallReply(call, text, current.id);
      // Reached only if the sending did not throw, so a failed message does not end the call. If
      // this step itself fails, another try sends the same text with the same id first.
      await endAfterReply(call);
    });
  }

  return { send, isSending, problem };
}

const styles = StyleSheet.create({
  panel: { alignItems: 'center', gap: spacing.snug },
  card: {
    alignSelf: 'stretch',
    gap: spacing.small,
    padding: spacing.medium,
    paddingTop: spacing.small,
    borderRadius: radii.large,
    backgroundColor: darkColors.surface,
  },
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  ready: {
    minHeight: sizes.touch,
    justifyContent: 'center',
    paddingHorizontal: spacing.snug,
    borderRadius: radii.medium,
    backgroundColor: darkColors.raised,
  },
  /** Readable above the camera's picture. */
  problem: {
    paddingVertical: spacing.small,
    paddingHorizontal: spacing.medium,
    borderRadius: radii.large,
    textAlign: 'center',
    backgroundColor: glass,
  },
});

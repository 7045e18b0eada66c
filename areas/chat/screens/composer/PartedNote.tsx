/*
 * Explains above the composer of a direct chat why messages are refused, and offers a way on. The
 * contact's lifecycle status chooses it: a new contact request where the connection has ended or
 * is missing, or the new chat if a deleted account has a successor. The refusal text comes from
 * the chat's store, separately from that status.
 */
import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';

import { findSuccessor } from '@/areas/people/contacts/returnedContacts';
import { useContactPresence } from '@/areas/people/presence/contactPresence';
import { RequestPage } from '@/areas/people/screens/search/RequestPage';
import type { PublicIdentity } from '@/contract/contactRequests';
import { inbox } from '@/navigation/inbox';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { useChat, useChatScreen } from '../chatContext';

/** Why the two can't write to each other any more, and what leads on from here. */
export function PartedNote() {
  const { chat } = useChatScreen();
  const refusal = useChat((state) => state.messageRefusal);
  const lifecycle = useContactPresence(chat.contactUid)?.lifecycleStatus;
  // Only a deleted account is looked up; with any other status the hook returns null.
  const successor = useSuccessor(lifecycle === 'counterpart_deleted');
  const [isAsking, setAsking] = useState(false);
  const { name = '', phone = '', avatar } = chat.conversation;
  const person = { ovUserId: chat.contactUid, name, phone, avatar: avatar ?? '' };
  // An unknown status becomes an empty string, which isn't in the list, so no button appears
  // before the presence is known.
  const mayAsk = ['disconnected', 'terminated', 'not_connected'].includes(lifecycle ?? '');
  // Going back and having sent the request both just close the page.
  const close = () => setAsking(false);
  return (
    <>
      {refusal !== '' && (
        <Text variant="note" color="mutedText" style={styles.refusal}>
          {successor
            ? `${name || 'This person'} is on Orvanta again, with a new account.`
            : refusal}
        </Text>
      )}
      {mayAsk && (
        <Button
          compact
          kind="link"
          icon="person-add-outline"
          label="Contact request"
          onPress={() => setAsking(true)}
          style={styles.button}
        />
      )}
      {successor && (
        <Button
          compact
          kind="link"
          icon="chatbubble-ellipses-outline"
          label="Open the new chat"
          onPress={() => {
            // The person is left in the inbox before navigating, since the route itself carries no
            // parameters. If the new account has no name, the one from this conversation is used.
            inbox.leave({ pendingMessagePerson: { ...successor, name: successor.name || name } });
            router.navigate('/(tabs)/comms');
          }}
          style={styles.button}
        />
      )}
      {isAsking && <RequestPage person={person} onBack={close} onSent={close} />}
    </>
  );
}

/** The new account of somebody who has left Orvanta and come back. */
function useSuccessor(hasLeft: boolean): PublicIdentity | null {
  const { chat } = useChatScreen();
  const { me, contactUid } = chat;
  const [successor, setSuccessor] = useState<PublicIdentity | null>(null);
  useEffect(() => {
    if (!hasLeft) return undefined;
    // Belongs to this run of the effect. After unmounting or a change of contact, the cleanup
    // turns it off and a late answer is dropped.
    let isCurrent = true;
    findSuccessor(me, contactUid).then(
      (found) => isCurrent && setSuccessor(found),
      // The next visit to the chat asks again.
      () => {},
    );
    return () => {
      isCurrent = false;
    };
  }, [hasLeft, me, contactUid]);
  // Hides a successor found earlier as soon as the status no longer says that the account was
  // deleted.
  return hasLeft ? successor : null;
}

const styles = StyleSheet.create({
  refusal: { paddingHorizontal: spacing.medium, paddingBottom: spacing.small, textAlign: 'center' },
  button: { alignSelf: 'center', marginBottom: spacing.tiny },
});

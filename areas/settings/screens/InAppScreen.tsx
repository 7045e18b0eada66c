import { useRouter } from 'expo-router';
import { useState } from 'react';
import { FlatList, StyleSheet } from 'react-native';

import type { StaffInvitationMessage } from '@/contract/staffSecurity';
import { useAddress } from '@/navigation/useAddress';
import { EmptyState } from '@/ui/EmptyState';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { Messages, useLeave } from './staff/Messages';

/** What the office writes to this person. */
export function InAppScreen() {
  const leave = useLeave();
  const [wanted, setWanted] = useState('');
  useAddress(['messageId'], ({ messageId = '' }) => setWanted(messageId));
  return (
    <Screen scrolls={false} header={<ScreenHeader title="Official messages" onBack={leave} />}>
      <Messages>
        {(messages) => <MessageList key={wanted} messages={messages} wanted={wanted} />}
      </Messages>
    </Screen>
  );
}

interface MessageListProps {
  messages: StaffInvitationMessage[];
  /** The id of the message to open at once. */
  wanted: string;
}

function MessageList({ messages, wanted }: MessageListProps) {
  const router = useRouter();
  const [openId, setOpenId] = useState(wanted);
  const open = messages.find(({ id }) => id === openId);
  const choose = ({ id, message_type }: StaffInvitationMessage) =>
    message_type === 'staff_invitation'
      ? router.push({ pathname: '/staff-invitation', params: { messageId: id } })
      : setOpenId(id);
  return (
    <>
      <FlatList
        data={messages}
        keyExtractor={({ id }) => id}
        contentContainerStyle={styles.list}
        ListEmptyComponent={
          <EmptyState
            icon="mail-outline"
            title="No messages"
            note="What the Orvanta office writes to you appears here."
          />
        }
        renderItem={({ item, index }) => (
          <ListRow
            chevron
            separator={index > 0}
            title={item.title}
            note={item.body}
            time={new Date(item.created_at).toLocaleDateString()}
            leading={<IconTile icon={item.role ? 'ribbon-outline' : 'mail-outline'} tint="sand" />}
            onPress={() => choose(item)}
          />
        )}
      />
      <Sheet visible={open !== undefined} title={open?.title ?? ''} onClose={() => setOpenId('')}>
        <Text selectable>{open?.body}</Text>
      </Sheet>
    </>
  );
}

const styles = StyleSheet.create({ list: { flexGrow: 1 } });

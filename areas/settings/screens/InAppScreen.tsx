/*
 * Lists the messages from useStaffMessages and opens the one that is tapped: a posting leads to
 * its own route, any other message to a sheet. A messageId in the address does the same without a
 * tap. That id passes from the address into `wanted` and from there into the list's `openId`, by
 * which the open message is looked up among the loaded rows.
 */
import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { formatDay } from '@/base/dates';
import type { StaffInvitationMessage } from '@/contract/staffSecurity';
import { useAddress } from '@/navigation/useAddress';
import { useLeave } from '@/navigation/useLeave';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { LoadedList } from '@/ui/LoadedList';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { useStaffMessages } from './staff/useStaffMessages';

/** What the office writes to this person. */
export function InAppScreen() {
  const leave = useLeave();
  const [wanted, setWanted] = useState('');
  useAddress(['messageId'], ({ messageId = '' }) => setWanted(messageId));
  return (
    <Screen scrolls={false} header={<ScreenHeader title="Official messages" onBack={leave} />}>
      <MessageList key={wanted} wanted={wanted} />
    </Screen>
  );
}

/**
 * The type alone decides which way a message opens; the role only picks the icon of its row.
 */
const isPosting = ({ message_type }: StaffInvitationMessage) => message_type === 'staff_invitation';

/** Where the person answers it. */
const postingOf = (messageId: string) =>
  ({ pathname: '/staff-invitation', params: { messageId } }) as const;

interface MessageListProps {
  /** The id of the message to open at once. */
  wanted: string;
}

function MessageList({ wanted }: MessageListProps) {
  const router = useRouter();
  // useState takes `wanted` only on mounting. The key in InAppScreen mounts the list anew for
  // another id, so the new message opens and not the one before.
  const [openId, setOpenId] = useState(wanted);
  const messages = useStaffMessages();
  // Looked up by id, so a message asked for before the rows have loaded opens as soon as they
  // arrive. Postings are left out, so the sheet doesn't open for one that the effect below sends
  // to its own screen.
  const open = useStore(messages.store, ({ rows }) =>
    rows.find((message) => message.id === openId && !isPosting(message)),
  );
  // A plain boolean stays equal when the rows are reloaded, so the effect doesn't push the same
  // posting a second time.
  const wantsPosting = useStore(messages.store, ({ rows }) =>
    rows.some((message) => message.id === wanted && isPosting(message)),
  );
  useEffect(() => {
    if (wantsPosting) router.push(postingOf(wanted));
  }, [wantsPosting, wanted, router]);
  return (
    <>
      <LoadedList
        list={messages}
        empty={{
          icon: 'mail-outline',
          title: 'No messages',
          note: 'What the Orvanta office writes to you appears here.',
        }}
      >
        {(message, index) => (
          <ListRow
            chevron
            separator={index > 0}
            title={message.title}
            note={message.body}
            time={formatDay(message.created_at)}
            leading={
              <IconTile icon={message.role ? 'ribbon-outline' : 'mail-outline'} tint="sand" />
            }
            onPress={() =>
              isPosting(message) ? router.push(postingOf(message.id)) : setOpenId(message.id)
            }
          />
        )}
      </LoadedList>
      <Sheet visible={open !== undefined} title={open?.title ?? ''} onClose={() => setOpenId('')}>
        <Text selectable>{open?.body}</Text>
      </Sheet>
    </>
  );
}

/*
 * Turns open group invitations into rows that look like unread conversations, each followed by a
 * separator. Pressing one opens the invitation's own screen with its id; nothing is accepted or
 * declined here.
 */
import { useRouter } from 'expo-router';
import { Fragment } from 'react';

import type { GroupInvitation } from '@/areas/groups/records';
import { formatTimeOrDay } from '@/base/dates';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { RowSeparator } from './ConversationRow';

/** Shown above the conversations. */
export function InvitationRows({ invitations }: { invitations: readonly GroupInvitation[] }) {
  const router = useRouter();
  // The key sits on the fragment because each invitation yields two elements. An empty list
  // renders nothing.
  return invitations.map(({ invitation_id: invitationId, group_name, created_at }) => (
    <Fragment key={invitationId}>
      <ListRow
        unread
        title={group_name || 'Orvanta Group'}
        note="You have been invited to join"
        time={created_at ? formatTimeOrDay(Date.parse(created_at)) : ''}
        leading={<IconTile round icon="people" size={44} />}
        onPress={() => router.push({ pathname: '/group-invitation', params: { invitationId } })}
      />
      <RowSeparator />
    </Fragment>
  ));
}

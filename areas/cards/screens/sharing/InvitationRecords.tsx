/*
 * Lists the invitations recorded for one card, on request. Nothing of the list is drawn until the
 * first press sets isAsked, which useList also gets as its second argument; later presses refresh
 * the list instead. Rows come from the list's store, and at most 25 of them are shown.
 */
import { useState } from 'react';
import { useStore } from 'zustand';

import { formatMoment } from '@/base/dates';
import type { BcgCardRecord, BcgInvitationAssociation } from '@/contract/cards/records';
import { useList } from '@/store/useList';
import { Button } from '@/ui/Button';
import { ListStatus } from '@/ui/ListStatus';
import { Text } from '@/ui/Text';
import { cardInvitations } from '../../service/sharing';

const maxShown = 25;

/** The invitations that went out with a card. */
export function InvitationRecords({ card }: { card: BcgCardRecord }) {
  // ShareInvitation uses the card's id as the key of this component, so another card starts again
  // with false and a closed list.
  const [isAsked, setAsked] = useState(false);
  const list = useList<BcgInvitationAssociation>(
    {
      failure: 'The invitation records could not be loaded.',
      // The answer wraps its rows in an invitations field, which is taken off here because the
      // list works with plain rows.
      load: async () => (await cardInvitations(card.id)).invitations,
    },
    isAsked,
  );
  const invitations = useStore(list.store, ({ rows }) => rows);
  return (
    <>
      <Button
        compact
        kind="quiet"
        label="View invitation records for this card"
        onPress={() => (isAsked ? void list.refresh() : setAsked(true))}
      />
      {isAsked && (
        <>
          <Text variant="strong">Known invitation associations</Text>
          <Text variant="note" color="mutedText">
            These records confirm an invitation was associated with the card. They do not prove
            delivery, reading, acceptance or installation.
          </Text>
          <ListStatus
            list={list}
            empty={{
              icon: 'mail-outline',
              title: 'No associated invitations recorded for this card.',
            }}
          />
          {invitations.slice(0, maxShown).map(({ invitationId, linkedAt }) => (
            <Text key={invitationId} variant="note">
              Created / linked: {formatMoment(linkedAt) || 'time unavailable'}
            </Text>
          ))}
        </>
      )}
    </>
  );
}

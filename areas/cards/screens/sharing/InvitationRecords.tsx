import { useState } from 'react';

import { formatMoment } from '@/base/dates';
import type { BcgCardRecord, BcgInvitationAssociation } from '@/contract/cards/records';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { cardInvitations } from '../../service/sharing';
import { errorText } from '../../studio/studio';

const maxShown = 25;

/** The invitations that went out with a card. */
export function InvitationRecords({ card }: { card: BcgCardRecord }) {
  const [invitations, setInvitations] = useState<BcgInvitationAssociation[] | null>(null);
  const [error, setError] = useState('');
  const load = () =>
    cardInvitations(card.id).then(
      (reply) => {
        setInvitations(reply.invitations ?? []);
        setError('');
      },
      (failure) => setError(errorText(failure)),
    );
  return (
    <>
      <Button
        compact
        kind="quiet"
        label="View invitation records for this card"
        onPress={() => void load()}
      />
      {error !== '' && (
        <Text variant="note" color="danger">
          {error}
        </Text>
      )}
      {invitations && (
        <>
          <Text variant="strong">Known invitation associations</Text>
          <Text variant="note" color="mutedText">
            These records confirm an invitation was associated with the card. They do not prove
            delivery, reading, acceptance or installation.
          </Text>
          {invitations.length === 0 && (
            <Text variant="note">No associated invitations recorded for this card.</Text>
          )}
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

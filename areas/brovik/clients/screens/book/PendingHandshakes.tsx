/*
 * Lists the client handshake requests that wait for an answer, and raises one of them in a sheet.
 * Both views read the same businessHandshakes state through useSlice and draw a request with the
 * same Handshake row, whose buttons pass it to acceptClientHandshake or declineClientHandshake.
 * Neither view takes an answered request away itself: a row or the sheet goes when the shared list
 * no longer holds it.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { groupNumber } from '@/base/phoneCountries';
import { useTask } from '@/store/useTask';
import { Avatar } from '@/ui/Avatar';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Icon } from '@/ui/Icon';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { spacing } from '@/ui/theme';
import type { BrovikBusinessHandshake } from '../../../records/people/handshakes';
import { useIsKnown } from '../../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import {
  acceptClientHandshake,
  businessHandshakes,
  declineClientHandshake,
  pendingHandshakesLoader,
} from '../../handshakes/businessHandshakes';

/**
 * The card shows the first eight requests in the store's order. With eleven pending, the last
 * three stay out of sight until earlier ones leave the list.
 */
const maxShown = 8;

/** Clients who have found the business, and wait for its answer. */
export function PendingHandshakes() {
  const pending = useSlice(businessHandshakes, (now) => now.pendingClientHandshakes);
  // An empty list can mean that nothing waits or that nothing has loaded; this picks which of the
  // two sentences the unfolded section shows.
  const isKnown = useIsKnown([pendingHandshakesLoader], pending);
  const [isUnfolded, setUnfolded] = useState(false);
  // This return has to stay below the hooks, since React needs them to run in the same order on
  // every render, whether the list is empty or not.
  if (!pending.length) {
    return (
      <View>
        <Touchable
          aria-expanded={isUnfolded}
          feedback="fade"
          hitSlop={12}
          onPress={() => setUnfolded(!isUnfolded)}
          style={styles.fold}
        >
          <Text variant="note" color="softText">
            Pending Handshakes
          </Text>
          <Icon name={isUnfolded ? 'chevron-up' : 'chevron-down'} size={16} color="mutedText" />
        </Touchable>
        {isUnfolded && (
          <Text variant="note" color="mutedText">
            {isKnown ? 'No pending client handshake request.' : 'Not loaded yet'}
          </Text>
        )}
      </View>
    );
  }
  return (
    <Card style={styles.card}>
      <View>
        <CardTitle>Pending Handshakes</CardTitle>
        <Text variant="note" color="mutedText">
          Client-initiated Find Tailor handshakes waiting for business acceptance. Accepting adds
          the client into C/C.
        </Text>
      </View>
      {pending.slice(0, maxShown).map((handshake) => (
        <Handshake key={handshake.id} handshake={handshake} />
      ))}
    </Card>
  );
}

/** Shows one of them over any tab, until it is answered. */
export function HandshakeSheet() {
  const workspace = useWorkspace();
  // The request is looked up by id on each change instead of being copied, so the sheet closes by
  // itself once the request leaves the pending list. Closing it by hand resets the id alone and
  // leaves the request unanswered.
  const shown = useSlice(businessHandshakes, ({ pendingClientHandshakes, shownHandshakeId }) =>
    pendingClientHandshakes.find(({ id }) => id === shownHandshakeId),
  );
  return (
    <Sheet
      visible={shown !== undefined}
      title="Pending Handshake"
      onClose={() => businessHandshakes.change(workspace, { shownHandshakeId: '' })}
    >
      {shown && <Handshake handshake={shown} />}
    </Sheet>
  );
}

function Handshake({ handshake }: { handshake: BrovikBusinessHandshake }) {
  const workspace = useWorkspace();
  // Each row has its own task, shared by its two buttons: while either answer is under way,
  // Decline is disabled and Accept shows as busy, and the other rows stay usable.
  const answering = useTask('This handshake could not be answered.');
  const name = handshake.clientName || 'Client';
  return (
    <View style={styles.handshake}>
      <View style={styles.person}>
        <Avatar name={name} uri={handshake.clientAvatar} seed={handshake.clientUid} size={44} />
        <View style={styles.words}>
          <Text variant="strong">{name}</Text>
          {handshake.clientPhone !== '' && (
            <Text variant="note" color="mutedText">
              {groupNumber(handshake.clientPhone)}
            </Text>
          )}
          <Text variant="caption" color="warning">
            Waiting Acceptance
          </Text>
        </View>
      </View>
      <ButtonRow>
        <Button
          compact
          kind="quiet"
          label="Decline"
          accessibilityLabel={`Decline ${name}`}
          disabled={answering.isBusy}
          onPress={() => answering.run(() => declineClientHandshake(workspace, handshake))}
        />
        <Button
          compact
          label="Accept"
          accessibilityLabel={`Accept ${name}`}
          busy={answering.isBusy}
          onPress={() => answering.run(() => acceptClientHandshake(workspace, handshake))}
        />
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.medium },
  fold: { flexDirection: 'row', alignItems: 'center', gap: spacing.tiny },
  handshake: { gap: spacing.snug },
  person: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1 },
});

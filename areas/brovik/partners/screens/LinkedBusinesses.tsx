/*
 * Lists the links with other businesses, with counts by status and the steps that each status
 * allows. A table keyed by status gives each card its words and buttons. A tap goes through the
 * confirmation into a task that moves the link, and the reloaded list then redraws the cards.
 * Progress and failures are both written to one shared status text, shown as a banner at the end.
 */
import { StyleSheet, View } from 'react-native';

import { useTask } from '@/store/useTask';
import { Badge } from '@/ui/Badge';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Cell, Cells } from '@/ui/records/Cells';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import {
  linkedBusinesses,
  linkedBusinessesLoader,
  tellOfLinks,
} from '../../clients/book/colleagues';
import type { BrovikB2BRelationship } from '../../records/people/partnerships';
import { useIsKnown } from '../../workspace/screens/useIsKnown';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { confirmLinkStep, type LinkStep, moveLink, peerShopIdOf } from '../links';

/**
 * Without a title or badge, that part of the card is left out. Actions are shown in the order
 * given here.
 */
interface LinkLook {
  title?: string;
  note: string;
  badge?: string;
  actions: readonly [LinkStep, string][];
}

/**
 * Each status that gets a card needs an entry here. A suspended link can only be ended: there is
 * no step back to active, which is why suspending is confirmed as final.
 */
const looks: Record<string, LinkLook> = {
  pending: {
    title: 'INCOMING B2B HANDSHAKE',
    note: 'Accepting establishes one reciprocal business relationship for future Sublet work.',
    actions: [
      ['decline', 'Decline'],
      ['accept', 'Accept'],
    ],
  },
  active: {
    title: 'ACTIVE B2B',
    note: 'Reciprocal Sublet permission is active for both businesses.',
    badge: 'ACTIVE',
    actions: [
      ['suspend', 'Suspend'],
      ['end', 'End Relationship'],
    ],
  },
  suspended: {
    note: 'Sublet permission is paused.',
    badge: 'SUSPENDED',
    actions: [['end', 'End Relationship']],
  },
  ended: { note: 'B2B relationship has ended.', badge: 'ENDED', actions: [] },
  declined: { note: 'Handshake was declined.', badge: 'DECLINED', actions: [] },
};

/** The businesses that can be given work, or were once. */
export function LinkedBusinesses() {
  const { me } = useWorkspace();
  const links = useSlice(linkedBusinesses, (now) => now.b2bRelationships);
  const statusText = useSlice(linkedBusinesses, (now) => now.b2bStatusText);
  // Until the list is known, the figures show a dash instead of a zero, and the advice on finding
  // partners stays hidden.
  const isKnown = useIsKnown([linkedBusinessesLoader], links);
  const inStatus = (status: string) => links.filter((link) => link.status === status);
  // Pending covers both directions; only those addressed to this business can be answered by it.
  const incoming = inStatus('pending').filter(({ recipientUid }) => recipientUid === me);
  // Sent is what remains of the pending ones: with 3 pending and 1 incoming, it is 2.
  const figures = [
    ['Active', inStatus('active').length],
    ['Incoming', incoming.length],
    ['Sent', inStatus('pending').length - incoming.length],
    ['Suspended', inStatus('suspended').length],
    ['Ended', inStatus('ended').length],
    ['Declined', inStatus('declined').length],
  ] as const;
  // Requests to answer come first, ended and declined links last. Handshakes that were sent are
  // counted above but get no card, so a business with only those sees neither cards nor the
  // advice.
  const shown = [
    ...incoming,
    ...['active', 'suspended', 'ended', 'declined'].flatMap((status) => inStatus(status)),
  ];
  return (
    <>
      <View>
        <Text variant="heading">B2B Relationships</Text>
        <Text variant="note" color="mutedText">
          One accepted handshake creates a reciprocal Sublet relationship between both registered
          T/B businesses.
        </Text>
      </View>
      <Cells>
        {figures.map(([label, value]) => (
          <Cell key={label} label={label} value={isKnown ? value : '—'} />
        ))}
      </Cells>
      {shown.map((link) => (
        <LinkCard key={link.id} link={link} />
      ))}
      {isKnown && !links.length && (
        <Text variant="note" color="softText">
          To become partners, the other business sends you a handshake under Find Tailor. Accept it
          in C/C, make them a colleague there, and send them the B2B handshake.
        </Text>
      )}
      {statusText !== '' && <Banner kind="info" message={statusText} />}
    </>
  );
}

function LinkCard({ link }: { link: BrovikB2BRelationship }) {
  const workspace = useWorkspace();
  // Without a known name the shop id is the heading, and the smaller line with the id is left out.
  const name = useSlice(linkedBusinesses, (now) => now.partnerNames[link.id]);
  const shopId = peerShopIdOf(workspace.me, link);
  // Only incoming requests reach a card as pending, so this also means that the person is
  // answering one.
  const isAnswer = link.status === 'pending';
  // A failure replaces the "doing" text in the shared status, which would otherwise stay after a
  // refused step.
  const change = useTask(
    isAnswer ? 'Unable to update B2B handshake.' : 'Unable to manage B2B relationship.',
    { onFailure: (problem) => tellOfLinks(workspace, problem) },
  );
  // The assertion holds because the list above lets through only pending, active, suspended, ended
  // and declined links. Showing another status there without adding a look would break the card
  // here.
  const { title, note, badge, actions } = looks[link.status]!;
  // The task starts inside the callback, so the buttons aren't disabled while the question is
  // open, and cancelling starts nothing.
  const take = (step: LinkStep) =>
    confirmLinkStep(workspace, step, () => void change.run(() => moveLink(workspace, link, step)));
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <View style={styles.fill}>
          {title && (
            <Text variant="overline" color="mutedText">
              {title}
            </Text>
          )}
          <Text variant="strong">{name ?? shopId}</Text>
          {name && (
            <Text variant="note" color="mutedText">
              {shopId}
            </Text>
          )}
        </View>
        {badge && <Badge label={badge} tone={link.status === 'active' ? 'accent' : 'neutral'} />}
      </View>
      <Text variant="note" color="softText">
        {note}
      </Text>
      {actions.length > 0 && (
        <ButtonRow>
          {actions.map(([step, label]) => (
            <Button
              key={step}
              compact
              kind={step === 'accept' ? 'filled' : 'quiet'}
              label={label}
              disabled={change.isBusy}
              onPress={() => take(step)}
            />
          ))}
        </ButtonRow>
      )}
    </Card>
  );
}

/**
 * The names fill the row, which pushes the badge to its far end.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.small },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
  fill: { flex: 1 },
});

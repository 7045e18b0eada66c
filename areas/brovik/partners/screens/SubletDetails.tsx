/*
 * Puts the detail view of a sublet, the view of the offer it came from, and the pieces they share
 * into one module. Both views read the shared subletDesk slice through useSlice and leave by
 * clearing their own open id there. The offer view looks for a child sublet and, once there is
 * one, prefers its status and terms to the offer's. While an offer is open, either a waiting card
 * or the Answer form appears, depending on who made the current proposal. Answer sends its result
 * through offers.ts, inside useSubletTask.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { DateField } from '@/ui/forms/DateField';
import { MoneyField } from '@/ui/forms/MoneyField';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { formatMoney } from '../../money/amounts';
import type { BrovikSubletOffer } from '../../records/work/subletOffers';
import type { BrovikSublet } from '../../records/work/sublets';
import { workspaceAlert } from '../../workspace/alerts';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { respondToSubletOffer, sendSubletCounteroffer } from '../offers';
import { isOver } from '../scopes';
import { subletDesk, subletOfOffer } from '../subletDesk';
import { inWords } from '../subletSteps';
import { sublets } from '../sublets';
import { Parties } from './Parties';
import { SubletWork } from './SubletWork';
import { Terms } from './Terms';
import { usePeer } from './usePeer';
import { useSubletTask } from './useSubletTask';

/**
 * With no text the && yields false, which React draws as nothing, so no empty banner takes up
 * space.
 */
export function StatusText() {
  const text = useSlice(subletDesk, (now) => now.subletStatusText);
  return text !== '' && <Banner kind="info" message={text} />;
}

/** The work that came of an accepted offer. */
export function SubletDetail({ sublet }: { sublet: BrovikSublet }) {
  const workspace = useWorkspace();
  // Returns a function, not a name: it is called with the deal itself, and the result becomes the
  // header note.
  const peerOf = usePeer();
  const offers = useSlice(subletDesk, (now) => now.subletOffers);
  // May find nothing, in which case the timeline is left out while the rest of the page still
  // shows.
  const offer = offers.find(({ id }) => id === sublet.offerId);
  // Going back clears openSubletId, the desk's own field for this view; the offer view clears
  // openOfferId instead. The limits are shown only to the receiving business, and only until the
  // sublet is over.
  return (
    <View style={styles.fill}>
      <RecordHeader
        title={sublet.id}
        note={peerOf(sublet)}
        state={inWords(sublet.status)}
        onBack={() => subletDesk.change(workspace, { openSubletId: '' })}
      />
      <WorkspacePage>
        <StatusText />
        <SubletWork sublet={sublet} />
        <Parties sublet={sublet} />
        <Terms terms={sublet} total={{ label: 'Agreed amount', amount: sublet.agreedAmount }} />
        {offer && <Rounds offer={offer} />}
        {sublet.receivingBusinessUid === workspace.me && !isOver(sublet) && <Limits />}
      </WorkspacePage>
    </View>
  );
}

/**
 * Each key is both the heading on screen and the React key, so headings must differ.
 * Object.entries keeps the order in which these string keys are written, which makes it the
 * display order.
 */
const limits = {
  'RETURN CONTROL':
    'The receiving T/B can only progress this child Sublet through Ready for Return and Returned. It cannot approve its own returned work and cannot mark the parent client Order Ready or Delivered. Inspection, approval and continuation of the parent Order remain with the originating T/B.',
  'CLIENT PRIVACY PRESERVED':
    'This receiving T/B view contains production information required for the Sublet. Client contact details, Cofra records, payment data and unrelated Order history are not exposed here.',
};

/** What the one who does the work can't do or see. */
const Limits = () =>
  Object.entries(limits).map(([title, text]) => (
    <View key={title}>
      <Text variant="overline" color="mutedText">
        {title}
      </Text>
      <Text variant="note" color="mutedText">
        {text}
      </Text>
    </View>
  ));

/** An offer with its rounds, and the answer to the last one. */
export function SubletNegotiationView({ offer }: { offer: BrovikSubletOffer }) {
  const workspace = useWorkspace();
  const peerOf = usePeer();
  // Undefined until a sublet made from this offer is in the sublets slice. An accepted offer can
  // be shown in that gap, hence the "Synchronizing" text below.
  const child = useSlice(sublets, (now) => subletOfOffer(now.sublets, offer.id));
  // Only these two statuses leave something to answer; in any other, both the waiting card and the
  // form are gone.
  const isOpen = offer.status === 'offered' || offer.status === 'negotiating';
  // The amount's label and value switch on null, not on falsiness. With agreedAmount null and
  // currentAmount 500 the total is "Current amount" 500, while an agreedAmount of 0 still counts
  // as agreed. Answer is keyed by currentRound, so a new round mounts a fresh form; without the
  // key, its useState values would keep the figures of the previous proposal.
  return (
    <View style={styles.fill}>
      <RecordHeader
        title={offer.parentOrderSerial || offer.parentOrderId}
        note={peerOf(offer)}
        state={inWords(child?.status ?? offer.status)}
        onBack={() => subletDesk.change(workspace, { openOfferId: '' })}
      />
      <WorkspacePage>
        <StatusText />
        {offer.status === 'accepted' && (
          <Card>
            <Text variant="strong">NEGOTIATION ACCEPTED</Text>
            <Text variant="note" color="softText">
              {child
                ? `The parent client Order remains owned by ${child.originShopId}. Its client financials are separate from this child Sublet.`
                : 'Accepted. Synchronizing authoritative child Sublet record…'}
            </Text>
          </Card>
        )}
        {child && <SubletWork sublet={child} />}
        <Terms
          terms={child ?? offer}
          total={{
            label: offer.agreedAmount === null ? 'Current amount' : 'Agreed amount',
            amount: offer.agreedAmount ?? offer.currentAmount,
          }}
        />
        <Rounds offer={offer} />
        {isOpen && offer.currentProposedByUid === workspace.me && (
          <Card>
            <Text variant="strong">WAITING FOR THE OTHER T/B</Text>
            <Text variant="note" color="softText">
              You made the current proposal. The other business must Accept, Counter, or Decline it.
            </Text>
          </Card>
        )}
        {isOpen && offer.currentProposedByUid !== workspace.me && (
          <Answer key={offer.currentRound} offer={offer} />
        )}
      </WorkspacePage>
    </View>
  );
}

/**
 * Rounds appear in the order of the array, with no sorting here. Authorship is a single comparison
 * with originBusinessUid, so any other uid is labelled as the receiver. The round number is the
 * React key and must therefore be unique within an offer.
 */
const Rounds = ({ offer }: { offer: BrovikSubletOffer }) => (
  <Card style={styles.card}>
    <View>
      <Text variant="heading">Negotiation Timeline</Text>
      <Text variant="note" color="mutedText">
        Every offer and counteroffer is stored as an immutable round.
      </Text>
    </View>
    {offer.rounds.map(({ roundNumber, proposedByUid, amount, completionDate, notes }) => (
      <View key={roundNumber}>
        <Text variant="label">
          {roundNumber}.{' '}
          {proposedByUid === offer.originBusinessUid ? 'Originating T/B' : 'Receiving T/B'} proposal
          · {formatMoney(amount)}
        </Text>
        <Text variant="note" color="mutedText">
          Complete by {completionDate}
        </Text>
        {notes !== '' && <Text variant="note">{notes}</Text>}
      </View>
    ))}
  </Card>
);

/**
 * Holds the counteroffer in local state, so whatever was typed is lost when the form unmounts.
 * Accepting and declining ignore these fields and act on the offer as it stands; only propose
 * sends them.
 */
function Answer({ offer }: { offer: BrovikSubletOffer }) {
  const workspace = useWorkspace();
  // Money is edited as text. A current amount of 250 starts as "250", while 0 becomes an empty
  // field, which spares the user from deleting a zero first.
  const [amount, setAmount] = useState(String(offer.currentAmount || ''));
  const [completionDate, setDate] = useState(offer.completionDate);
  const [notes, setNotes] = useState('');
  const respond = useSubletTask('Sublet Response Failed', 'Unable to respond to Sublet offer.');
  const counter = useSubletTask('Counteroffer Failed', 'Unable to send counteroffer.');
  // Either request locks all three buttons, so an acceptance can't be started while a counteroffer
  // is still on its way, or the other way round.
  const isBusy = respond.isBusy || counter.isBusy;
  const answer = (action: 'accept' | 'decline') =>
    void respond.run(() => respondToSubletOffer(workspace, offer, action));
  // Nothing is sent by this press alone. The request starts from the alert's own Decline button,
  // because the step can't be taken back; Accept goes out without asking.
  const decline = () =>
    workspaceAlert(workspace, 'warning', 'Decline Offer', 'This can’t be undone.', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Decline', style: 'destructive', onPress: () => answer('decline') },
    ]);
  // Sends amount as the raw text from the field, with no parsing or checking here, together with
  // the date and notes as last rendered.
  const propose = () =>
    void counter.run(() =>
      sendSubletCounteroffer(workspace, offer, { amount, completionDate, notes }),
    );
  return (
    <Card style={styles.card}>
      <Text variant="heading">Respond to Current Proposal</Text>
      <ButtonRow>
        <Button kind="quiet" label="Decline" disabled={isBusy} onPress={decline} />
        <Button label="Accept" disabled={isBusy} onPress={() => answer('accept')} />
      </ButtonRow>
      <MoneyField label="Counter amount" value={amount} onChangeText={setAmount} />
      <DateField label="Counter completion date" value={completionDate} onChange={setDate} />
      <TextField
        multiline
        label="Note"
        placeholder="Counteroffer note (optional)"
        value={notes}
        onChangeText={setNotes}
      />
      <Button kind="quiet" label="Send Counteroffer" disabled={isBusy} onPress={propose} />
    </Card>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { gap: spacing.snug },
});

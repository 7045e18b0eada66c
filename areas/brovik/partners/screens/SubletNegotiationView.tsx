/*
 * Shows one offer from its terms to its answer, followed by the child sublet if there is one. The
 * view combines three things to decide what can be done: whether the offer is open, who proposed
 * last, and whether the two businesses are still linked. Those yield the full Answer form, a lone
 * Decline button, or just a notice. Both ways of answering share useRespond, so declining asks for
 * confirmation in either case. A counteroffer is kept as a draft per round and dropped only once
 * it has been sent.
 */
import { StyleSheet, View } from 'react-native';

import { dayOf } from '@/base/dates';
import { inWords } from '@/base/inWords';
import { useBack } from '@/navigation/useBack';
import { useDraft } from '@/store/useDraft';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { DateField } from '@/ui/forms/DateField';
import { MoneyField } from '@/ui/forms/MoneyField';
import { TermsCard } from '@/ui/forms/Terms';
import { Facts } from '@/ui/records/Facts';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { linkedBusinesses } from '../../clients/book/colleagues';
import { formatAmount } from '../../records/money/formatAmount';
import { formatDayMonthYear } from '../../records/work/orderDates';
import type { BrovikSubletOffer } from '../../records/work/subletOffers';
import type { BrovikSublet } from '../../records/work/sublets';
import { workspaceAlert } from '../../workspace/alerts';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { respondToSubletOffer, sendSubletCounteroffer } from '../offers';
import { codeOfOffer } from '../scopes';
import { closeDeal, subletOfOffer } from '../subletDesk';
import { sublets } from '../sublets';
import { colorOfDeal } from './dealColors';
import { Notice } from './Notice';
import { Rounds } from './Rounds';
import { StatusText } from './StatusText';
import { SubletWork } from './SubletWork';
import { handoverFacts, SharedInformation, scopeFacts } from './Terms';
import { usePeer } from './usePeer';
import { useSubletTask } from './useSubletTask';

/** An offer with its rounds and the answer to the last one, then the work that came of it. */
export function SubletNegotiationView({ offer }: { offer: BrovikSubletOffer }) {
  const workspace = useWorkspace();
  // Gives back a function that is called with the offer to get the other side's text for the
  // header.
  const peerOf = usePeer();
  // Can be undefined even for an accepted offer, until the sublet turns up in its slice. Accepted
  // and the sections below handle both cases.
  const child = useSlice(sublets, (now) => subletOfOffer(now.sublets, offer.id));
  const isOpen = offer.status === 'offered' || offer.status === 'negotiating';
  // Whoever made the latest proposal can't answer it. The turn passes when currentProposedByUid
  // changes, so this isn't tied to who sent the first offer.
  const isOwn = offer.currentProposedByUid === workspace.me;
  // Looked up in the list of linked businesses by the id stored on the offer, so a change in that
  // relationship alters this page without the offer changing.
  const link = useSlice(linkedBusinesses, (now) =>
    now.b2bRelationships.find(({ id }) => id === offer.b2bRelationshipId),
  );
  // A link that isn't found doesn't block anything: undefined gives true, 'active' gives true, and
  // any other status, such as a suspended one, gives false. Requiring a found link would hide the
  // answer form whenever the list lacks this entry.
  const arePartners = !link || link.status === 'active';
  const close = () => closeDeal(workspace);
  useBack(close);
  // The sections for an open offer exclude one another by turn and partnership. Partners see the
  // waiting notice on their own proposal and Answer on the other's. Without partnership the notice
  // says so, and Decline joins it only if the proposal is the other side's. The "OFFER CLOSED"
  // notice needs a cancelled offer with no child, since a child sublet shows its own state.
  return (
    <View style={styles.fill}>
      <RecordHeader
        title={offer.garmentType || codeOfOffer(offer)}
        note={[offer.garmentType && codeOfOffer(offer), peerOf(offer)].filter(Boolean).join(' · ')}
        state={inWords(offer.status).toUpperCase()}
        stateColor={colorOfDeal(offer.status)}
        backLabel="Back to Sublet list"
        onBack={close}
      />
      <WorkspacePage>
        <StatusText />
        <TermsCard isAgreed={offer.status === 'accepted'}>
          <View>
            <SectionLabel>SUBLET NEGOTIATION</SectionLabel>
            <Text variant="note" color="softText">
              {offer.originShopId} → {offer.receivingShopId}
            </Text>
          </View>
          <Facts
            facts={[
              ...scopeFacts(offer),
              { label: 'Completion date', value: formatDayMonthYear(offer.completionDate) || '—' },
              ...handoverFacts(offer),
            ]}
            total={{ label: 'Current amount', value: formatAmount(offer.currentAmount) }}
          />
        </TermsCard>
        {offer.status === 'accepted' && <Accepted offer={offer} child={child} />}
        {offer.status === 'cancelled' && !child && (
          <Notice
            title="OFFER CLOSED"
            note="Others have this work now, or its Order was cancelled."
          />
        )}
        {child && <SubletWork sublet={child} isInOffer />}
        <Rounds
          title="Negotiation Timeline"
          note="Every offer and counteroffer is stored as an immutable round."
          offer={offer}
        />
        {isOpen && !arePartners && (
          <Notice
            title="NOT PARTNERS ANY MORE"
            color="pending"
            note="Your B2B relationship with this business has ended or is suspended. So this offer can’t be accepted or countered."
          />
        )}
        {isOpen && isOwn && arePartners && (
          <Notice
            title="WAITING FOR THE OTHER T/B"
            color="pending"
            note="You made the current proposal. The other business must Accept, Counter, or Decline it."
          />
        )}
        {isOpen && !isOwn && arePartners && <Answer key={offer.currentRound} offer={offer} />}
        {isOpen && !isOwn && !arePartners && <Decline offer={offer} />}
        <SharedInformation terms={child ?? offer} />
      </WorkspacePage>
    </View>
  );
}

interface AcceptedProps {
  offer: BrovikSubletOffer;
  /**
   * Undefined means accepted but not yet matched to a sublet; Accepted then shows the
   * synchronizing line in place of the id and parent.
   */
  child: BrovikSublet | undefined;
}

/**
 * Falls back to currentAmount only when agreedAmount is null or undefined, so an agreed 0 is still
 * shown as 0. The child's parent is named by its serial, or by its id when the serial is empty.
 */
const Accepted = ({ offer, child }: AcceptedProps) => (
  <Notice title="NEGOTIATION ACCEPTED" color="done">
    <Text variant="strong">
      Agreed amount: {formatAmount(offer.agreedAmount ?? offer.currentAmount)}.
    </Text>
    {child ? (
      <>
        <Text variant="label" style={styles.child}>
          {child.id}
        </Text>
        <SectionLabel>AUTHORITATIVE CHILD SUBLET</SectionLabel>
        <Text variant="note" color="softText">
          {`Parent: ${child.parentOrderSerial || child.parentOrderId} · Status: ${inWords(child.status)}\nThe parent client Order remains owned by ${child.originShopId}. Its client financials are separate from this child Sublet.`}
        </Text>
      </>
    ) : (
      <Text variant="note" color="softText">
        Accepted. Synchronizing authoritative child Sublet record…
      </Text>
    )}
  </Notice>
);

/**
 * Accept and decline share one task here, so one isBusy covers both, and a failure of either is
 * reported under the same title.
 */
function useRespond(offer: BrovikSubletOffer) {
  const workspace = useWorkspace();
  const task = useSubletTask('Sublet Response Failed', 'Unable to respond to Sublet offer.');
  const answer = (action: 'accept' | 'decline') =>
    void task.run(() => respondToSubletOffer(workspace, offer, action));
  // Accept sends at once, while decline first opens an alert and starts the task from its second
  // button. Until that press no request runs, and Cancel leaves the offer untouched.
  return {
    isBusy: task.isBusy,
    accept: () => answer('accept'),
    decline: () =>
      workspaceAlert(workspace, 'warning', 'Decline Offer', 'This can’t be undone.', [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Decline', style: 'destructive', onPress: () => answer('decline') },
      ]),
  };
}

/** All that is left to answer when the two aren't partners any more. */
function Decline({ offer }: { offer: BrovikSubletOffer }) {
  const { isBusy, decline } = useRespond(offer);
  return <Button kind="quiet" label="Decline" busy={isBusy} onPress={decline} />;
}

/**
 * Fills the form from the current proposal, so a counteroffer can change just one term. Mounted
 * under a key of the current round, it starts over when that round changes.
 */
function Answer({ offer }: { offer: BrovikSubletOffer }) {
  const workspace = useWorkspace();
  // Both parts of the key matter: offer "f1" in round 2 uses "sublet-counteroffer:f1:2", apart
  // from other offers and from round 3. The object after it holds the starting values, where an
  // amount of 0 becomes an empty field.
  const [counteroffer, setCounteroffer, dropCounteroffer] = useDraft(
    // A newer proposal is answered anew.
    `sublet-counteroffer:${offer.id}:${offer.currentRound}`,
    {
      amount: String(offer.currentAmount || ''),
      completionDate: offer.completionDate,
      notes: '',
    },
  );
  const respond = useRespond(offer);
  const counter = useSubletTask('Counteroffer Failed', 'Unable to send counteroffer.');
  // Covers Decline, which has no busy look of its own. Accept and Send Counteroffer instead show
  // busy for their own request and are disabled by the other's.
  const isBusy = respond.isBusy || counter.isBusy;
  const propose = () =>
    void counter.run(async () => {
      // Awaited so that a rejected send skips the next line. The draft then survives, and the user
      // can try again without retyping.
      await sendSubletCounteroffer(workspace, offer, counteroffer);
      dropCounteroffer();
    });
  // Each field's handler spreads the whole counteroffer and replaces one property, since the draft
  // is stored as a single object; passing only the changed property would lose the others. Earlier
  // dates than today are ruled out through dayOf().
  return (
    <Card style={styles.card}>
      <CardTitle>Respond to Current Proposal</CardTitle>
      <ButtonRow>
        <Button kind="quiet" label="Decline" disabled={isBusy} onPress={respond.decline} />
        <Button
          label="Accept"
          busy={respond.isBusy}
          disabled={counter.isBusy}
          onPress={respond.accept}
        />
      </ButtonRow>
      <MoneyField
        label="COUNTER AMOUNT"
        placeholder="0"
        value={counteroffer.amount}
        onChangeText={(amount) => setCounteroffer({ ...counteroffer, amount })}
      />
      <DateField
        label="COUNTER COMPLETION DATE"
        earliest={dayOf()}
        value={counteroffer.completionDate}
        onChange={(completionDate) => setCounteroffer({ ...counteroffer, completionDate })}
      />
      <TextField
        multiline
        label="NOTE"
        placeholder="Counteroffer note (optional)"
        value={counteroffer.notes}
        onChangeText={(notes) => setCounteroffer({ ...counteroffer, notes })}
      />
      <Button
        kind="quiet"
        label="Send Counteroffer"
        busy={counter.isBusy}
        disabled={respond.isBusy}
        onPress={propose}
      />
    </Card>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { gap: spacing.snug },
  child: { marginTop: spacing.small },
});

/*
 * Shows one sublet in full, in one of two layouts. SubletDetail asks isOver whether the work has
 * ended and then hands the sublet to CompletedSubletHistory or CurrentSublet. Both build their
 * fact lists from the same scopeFacts helper and their party cards from originOf and receiverOf,
 * so the two layouts differ in what they add around that core. The sublet comes in as a prop,
 * while the history layout also looks up the offer behind it in subletDesk for the negotiation
 * rounds.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inWords } from '@/base/inWords';
import { useBack } from '@/navigation/useBack';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Facts } from '@/ui/records/Facts';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { spacing } from '@/ui/theme';
import { formatAmount } from '../../records/money/formatAmount';
import { formatDayMonthYear } from '../../records/work/orderDates';
import type { BrovikSublet } from '../../records/work/sublets';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import { isOver } from '../scopes';
import { closeDeal, subletDesk } from '../subletDesk';
import { colorOfDeal } from './dealColors';
import { Notice } from './Notice';
import { Party } from './Party';
import { Rounds } from './Rounds';
import { StatusText } from './StatusText';
import { SubletWork } from './SubletWork';
import { handoverFacts, SharedInformation, scopeFacts } from './Terms';

/** Work that one business does for another. */
export function SubletDetail({ sublet }: { sublet: BrovikSublet }) {
  const workspace = useWorkspace();
  const isHistory = isOver(sublet);
  // Direction is worked out from the viewer: whoever isn't the receiving business is treated as
  // the sender, with no third case.
  const isIncoming = sublet.receivingBusinessUid === workspace.me;
  // Having ended outweighs direction, so a finished sublet that this business received reads "Back
  // to Completed Sublets", not "Back to Incoming Sublets".
  const list = isHistory ? 'Completed' : isIncoming ? 'Incoming' : 'Outgoing';
  // One function serves both useBack and the header's button, so the two ways out can't drift
  // apart.
  const close = () => closeDeal(workspace);
  useBack(close);
  // The id is shown once, either as title or in the note. With garment type "Coat", id "S7" and
  // parent serial "A12", the title is "Coat" and the note "S7 · Parent: A12"; without a garment
  // type the title is "S7" and filter drops the empty part, leaving "Parent: A12".
  return (
    <View style={styles.fill}>
      <RecordHeader
        title={sublet.garmentType || sublet.id}
        note={[
          sublet.garmentType && sublet.id,
          `Parent: ${sublet.parentOrderSerial || sublet.parentOrderId}`,
        ]
          .filter(Boolean)
          .join(' · ')}
        state={inWords(sublet.status).toUpperCase()}
        stateColor={colorOfDeal(sublet.status)}
        backLabel={`Back to ${list} Sublets`}
        onBack={close}
      />
      <WorkspacePage>
        <StatusText />
        {isHistory ? <CompletedSubletHistory sublet={sublet} /> : <CurrentSublet sublet={sublet} />}
      </WorkspacePage>
    </View>
  );
}

/**
 * Names only the other side: the receiver sees who sent the work, the sender sees who does it. The
 * two closing notices go to the receiver alone, since they explain limits on that side.
 */
function CurrentSublet({ sublet }: { sublet: BrovikSublet }) {
  const { me } = useWorkspace();
  const isIncoming = sublet.receivingBusinessUid === me;
  return (
    <>
      <Card style={styles.card}>
        {isIncoming ? (
          <>
            <SectionLabel>AUTHORITATIVE INCOMING SUBLET</SectionLabel>
            <Party title="SENT BY" role="Originating T/B" {...originOf(sublet)} />
          </>
        ) : (
          <Party title="RECEIVING T/B" role="Receiving T/B" {...receiverOf(sublet)} />
        )}
        <Facts
          facts={[
            ...scopeFacts(sublet),
            { label: 'Complete by', value: formatDayMonthYear(sublet.completionDate) || '—' },
            ...handoverFacts(sublet),
          ]}
          total={{ label: 'Agreed amount', value: formatAmount(sublet.agreedAmount) }}
        />
      </Card>
      <SubletWork sublet={sublet}>
        <SharedInformation terms={sublet} />
      </SubletWork>
      {isIncoming && (
        <>
          <Notice
            title="RETURN CONTROL"
            note="The receiving T/B can only progress this child Sublet through Ready for Return and Returned. It cannot approve its own returned work and cannot mark the parent client Order Ready or Delivered. Inspection, approval and continuation of the parent Order remain with the originating T/B."
          />
          <Notice
            title="CLIENT PRIVACY PRESERVED"
            note="This receiving T/B view contains production information required for the Sublet. Client contact details, Cofra records, payment data and unrelated Order history are not exposed here."
          />
        </>
      )}
    </>
  );
}

/** All that is kept of a sublet that has ended. */
function CompletedSubletHistory({ sublet }: { sublet: BrovikSublet }) {
  const offers = useSlice(subletDesk, (now) => now.subletOffers);
  // Stays undefined when the desk holds no offer with this id, so everything below has to cope
  // without one.
  const offer = offers.find(({ id }) => id === sublet.offerId);
  // The || also skips an accepted round of 0, not just a missing one. With acceptedRound 0 and an
  // offer at currentRound 3 the fact reads "3"; with neither, round is falsy and a dash is shown.
  const round = sublet.acceptedRound || offer?.currentRound;
  const { returnedAt, approvedAt, completedAt } = sublet;
  // Only 'completed' gets the completed heading; every other status that reaches this layout is
  // headed as cancelled.
  return (
    <>
      <Notice
        title={
          sublet.status === 'completed' ? 'COMPLETED SUBLET HISTORY' : 'CANCELLED SUBLET HISTORY'
        }
        note={`B2B relationship: ${sublet.b2bRelationshipId || '—'}`}
      />
      <Card style={styles.card}>
        <CardTitle>T/B Parties</CardTitle>
        <Party withId title="ORIGINATING T/B" role="Originating T/B" {...originOf(sublet)} />
        <Party withId title="RECEIVING T/B" role="Receiving T/B" {...receiverOf(sublet)} />
      </Card>
      <Card style={styles.card}>
        <CardTitle>Agreement</CardTitle>
        <Facts
          facts={[
            ...scopeFacts(sublet),
            { label: 'Completion target', value: formatDayMonthYear(sublet.completionDate) || '—' },
            { label: 'Accepted negotiation round', value: round ? String(round) : '—' },
          ]}
          total={{ label: 'Final agreed amount', value: formatAmount(sublet.agreedAmount) }}
        />
      </Card>
      <Rounds title="Negotiation History" offer={offer} />
      <SubletWork sublet={sublet} />
      <Notice
        title="RETURN & COMPLETION RETAINED"
        note={[
          `Returned: ${formatMoment(returnedAt) || '—'}`,
          `Approved: ${formatMoment(approvedAt) || '—'}`,
          `Completed: ${formatMoment(completedAt) || '—'}`,
        ].join(' · ')}
      />
    </>
  );
}

/**
 * Renames the origin's fields to the uid and shopId that Party is given, so the result can be
 * spread straight into it. Its twin below does the same for the receiver, and mixing them up would
 * swap the parties.
 */
const originOf = ({ originBusinessUid, originShopId }: BrovikSublet) => ({
  uid: originBusinessUid,
  shopId: originShopId,
});

const receiverOf = ({ receivingBusinessUid, receivingShopId }: BrovikSublet) => ({
  uid: receivingBusinessUid,
  shopId: receivingShopId,
});

const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { gap: spacing.snug },
});

/*
 * Shows the sublet desk's lists, one section at a time: orders to give out, outgoing offers,
 * incoming work and what is closed. SubletSections filters the shared offers and sublets by side
 * and status and hands them to OfferList or SubletList. These two and EligibleOrders turn their
 * records into plain rows, which List draws in one common way. A press goes back to the desk,
 * either with an order to sublet or with the deal to open.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inWords } from '@/base/inWords';
import { Card } from '@/ui/Card';
import { ListRow } from '@/ui/ListRow';
import { SectionLabel } from '@/ui/SectionLabel';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { titleOf } from '../../orders/orderFacts';
import { orders, ordersLoader } from '../../orders/orders';
import { formatAmount } from '../../records/money/formatAmount';
import type { BrovikSubletOffer } from '../../records/work/subletOffers';
import type { BrovikSublet } from '../../records/work/sublets';
import { business, businessLoader } from '../../workspace/business/business';
import type { Loader } from '../../workspace/jobs';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { codeOfOffer, isOver, workText } from '../scopes';
import {
  openDeal,
  openSection,
  pickOrderForSublet,
  type SubletSection,
  subletDesk,
  subletOffersLoader,
  subletOfOffer,
} from '../subletDesk';
import { awaitingApproval } from '../subletSteps';
import { sublets, subletsLoader } from '../sublets';
import { colorOfDeal } from './dealColors';
import { mayBeSublet } from './OrderSublets';
import { StatusText } from './StatusText';
import { usePeer } from './usePeer';

/**
 * The tabs follow the order of this array. A new value also needs its own branch in
 * SubletSections, or its tab would show no list.
 */
const sections: { value: SubletSection; label: string }[] = [
  { value: 'to_sublet', label: 'To Sublet' },
  { value: 'outgoing', label: 'Outgoing' },
  { value: 'incoming', label: 'Incoming' },
  { value: 'completed', label: 'Completed' },
];

/** What can be given to others, is with them, or has come from them. */
export function SubletSections() {
  const workspace = useWorkspace();
  const { me } = workspace;
  const section = useSlice(subletDesk, (now) => now.subletSection);
  const offers = useSlice(subletDesk, (now) => now.subletOffers);
  const all = useSlice(sublets, (now) => now.sublets);
  // Asks just for a status. An accepted offer is not closed in this sense, which is why the
  // incoming negotiations have to leave it out separately.
  const isClosed = ({ status }: { status: string }) => ['declined', 'cancelled'].includes(status);
  // Being the originating business is the whole test, so an offer is either in this list or in the
  // next one, never in both.
  const own = offers.filter(({ originBusinessUid }) => originBusinessUid === me);
  const others = offers.filter(({ originBusinessUid }) => originBusinessUid !== me);
  // An offer that another business made and this one accepted leaves the negotiations, and the
  // work shows as a sublet in the list above them. An own offer stays under Outgoing after
  // acceptance. The completed section doesn't look at sides, so finished work given out and
  // finished work taken in stand together.
  return (
    <>
      <Segments
        segments={sections}
        selected={section}
        onSelect={(value) => openSection(workspace, value)}
      />
      <StatusText />
      {section === 'to_sublet' && <EligibleOrders />}
      {section === 'outgoing' && (
        <OfferList
          title="Outgoing Sublets"
          note="Offers created by this registered T/B, including active negotiations and accepted agreements awaiting child-record materialization."
          offers={own.filter((offer) => !isClosed(offer))}
          empty="No outgoing Sublets"
          hint="Send a Sublet offer from an existing Order to begin negotiation with an Active B2B colleague."
        />
      )}
      {section === 'incoming' && (
        <>
          <View>
            <Text variant="heading">Incoming Sublets</Text>
            <Text variant="note" color="mutedText">
              Accepted Sublets become operational child records here. Open negotiations remain
              available below for Accept, Counter, or Decline.
            </Text>
          </View>
          <SubletList
            isPart
            title="ACCEPTED · OPERATIONAL"
            sublets={all.filter((each) => each.receivingBusinessUid === me && !isOver(each))}
            empty="No accepted incoming Sublets"
            hint="Accepted Sublet agreements assigned to this registered T/B will appear here with their production information."
          />
          <OfferList
            isPart
            title="NEGOTIATIONS"
            offers={others.filter((offer) => !isClosed(offer) && offer.status !== 'accepted')}
            empty="No incoming negotiations"
            hint="New Sublet offers sent to this registered T/B will appear here for negotiation."
          />
        </>
      )}
      {section === 'completed' && (
        <>
          <SubletList
            title="Completed Sublets"
            note="Completed child production agreements remain available as permanent operational history."
            sublets={all.filter(isOver)}
            empty="No completed Sublets"
            hint="Completed Sublet agreements will appear here with their full retained history."
          />
          <OfferList
            isPart
            title="CLOSED NEGOTIATIONS"
            note="Declined and cancelled negotiation records remain available separately for audit history."
            offers={offers.filter(isClosed)}
            empty="No closed negotiations"
            hint="Declined and cancelled Sublet negotiations will be retained here."
          />
        </>
      )}
    </>
  );
}

/**
 * Lists the orders that can be given out, once the business has a name and a shop id.
 */
function EligibleOrders() {
  const workspace = useWorkspace();
  const { businessName, stableShopId } = useSlice(business, (now) => now);
  const drafts = useSlice(subletDesk, (now) => now.drafts);
  const all = useSlice(orders, (now) => now.orders);
  const eligible = all.filter(mayBeSublet);
  // Either one missing is enough to stop here. The status gets the business's loader and not that
  // of the orders, since the profile is what the user is waiting for or has to complete.
  if (!businessName || !stableShopId) {
    return (
      <RecordsStatus
        loader={businessLoader}
        records={[]}
        empty={{
          icon: 'business-outline',
          title: 'Registered T/B required',
          note: 'Complete the existing Brovik Manager T/B business profile before Sublet can be used. Sublet will not create a second business credential.',
        }}
      />
    );
  }
  // The end of a row tells whether a draft was begun: the order's id as a key in drafts gives
  // CONTINUE, otherwise SELECT. Both lead to the same call.
  return (
    <List
      title="Jobs I can Sublet"
      note="Existing active Orders remain the source of every Sublet. One Order may have multiple child Sublets when each active production scope is independent."
      empty="No eligible Orders"
      hint="Accepted or active Orders will appear here when available for Sublet."
      loader={ordersLoader}
      rows={eligible.map((order) => ({
        id: order.id,
        title: titleOf(order),
        notes: [order.serialNo || order.id, order.clientName && `Client: ${order.clientName}`],
        status: order.status || 'active',
        end: order.id in drafts ? 'CONTINUE' : 'SELECT',
        onPress: () => pickOrderForSublet(workspace, order.id),
      }))}
    />
  );
}

interface ListProps {
  title: string;
  /** For a list below another one. */
  isPart?: boolean;
  /** What it holds. */
  note?: string;
  /** Title and text without any. */
  empty: string;
  hint: string;
}

/**
 * Joins each offer with the sublet that came of it, so that a row can tell how the work stands and
 * not just how the negotiation ended.
 */
function OfferList({ offers, ...list }: ListProps & { offers: readonly BrovikSubletOffer[] }) {
  const workspace = useWorkspace();
  const peerOf = usePeer();
  const all = useSlice(sublets, (now) => now.sublets);
  return (
    <List
      {...list}
      loader={subletOffersLoader}
      rows={offers.map((offer) => {
        // Undefined while no sublet belongs to the offer; the row then shows the offer's own
        // status. Once there is one, its status wins: an accepted offer whose child is 'returned'
        // reads as returned and gains the line about awaiting approval.
        const child = subletOfOffer(all, offer.id);
        // The code moves to where it is needed: without a garment type it is the title, and the
        // first note is then empty and dropped, so it doesn't appear twice.
        return {
          id: offer.id,
          title: offer.garmentType || codeOfOffer(offer),
          notes: [
            offer.garmentType && codeOfOffer(offer),
            `${peerOf(offer)} · Round ${offer.currentRound}`,
            workText(offer),
            child && `${child.id} · CHILD SUBLET`,
            child?.status === 'returned' && awaitingApproval,
          ],
          status: child?.status ?? offer.status,
          end: formatAmount(offer.currentAmount),
          // Opens the offer even when a child exists and lends the row its status.
          onPress: () => openDeal(workspace, { openOfferId: offer.id }),
        };
      })}
    />
  );
}

/**
 * Draws sublets as rows. The prop is renamed to shown because sublets is already the name of the
 * imported slice.
 */
function SubletList({ sublets: shown, ...list }: ListProps & { sublets: readonly BrovikSublet[] }) {
  const workspace = useWorkspace();
  const peerOf = usePeer();
  return (
    <List
      {...list}
      loader={subletsLoader}
      rows={shown.map((sublet) => ({
        id: sublet.id,
        title: sublet.garmentType || sublet.id,
        notes: [
          sublet.garmentType && sublet.id,
          `${peerOf(sublet)} · Parent ${sublet.parentOrderSerial || sublet.parentOrderId}`,
          workText(sublet) || 'Defined production work',
          formatMoment(sublet.completedAt),
        ],
        status: sublet.status,
        end: formatAmount(sublet.agreedAmount),
        // Goes by the sublet's own id, where OfferList passes an offer's id under another key. The
        // ids must not be swapped, as both are plain strings.
        onPress: () => openDeal(workspace, { openSubletId: sublet.id }),
      }))}
    />
  );
}

/**
 * The form that orders, offers and sublets are brought into, so that List needs to know nothing
 * about any of them.
 */
interface Row {
  id: string;
  title: string;
  /**
   * May hold false, undefined or empty text, so a caller can write a condition in place. List
   * drops these before joining, and no blank lines are left.
   */
  notes: readonly (string | false | undefined)[];
  /**
   * The raw status, not a text for the user: List takes both the colour and the words from it.
   */
  status: string;
  /** At the end of the status's line. */
  end: string;
  onPress: () => void;
}

interface RowListProps extends ListProps {
  /**
   * Belongs to the records behind the rows. It is used when there are no rows, where RecordsStatus
   * gets it along with the empty text.
   */
  loader: Loader;
  rows: readonly Row[];
}

/**
 * Draws the heading and then either the rows or the status for an empty list, never both. The
 * row's id is the React key and has to be unique within the list. A row's title is renamed to
 * name, as title is already the list's own.
 */
const List = ({ title, isPart, note, empty, hint, loader, rows }: RowListProps) => (
  <View style={styles.list}>
    <View>
      {isPart ? <SectionLabel>{title}</SectionLabel> : <Text variant="heading">{title}</Text>}
      {note && (
        <Text variant="note" color="mutedText">
          {note}
        </Text>
      )}
    </View>
    {rows.length ? (
      <Card padded={false}>
        {rows.map(({ id, title: name, notes, status, end, onPress }, index) => (
          <ListRow
            key={id}
            inset
            chevron
            separator={index > 0}
            title={name}
            note={notes.filter(Boolean).join('\n')}
            onPress={onPress}
          >
            <View style={styles.state}>
              <Text variant="overline" color={colorOfDeal(status)}>
                {inWords(status)}
              </Text>
              <Text variant="label">{end}</Text>
            </View>
          </ListRow>
        ))}
      </Card>
    ) : (
      <RecordsStatus
        loader={loader}
        records={rows}
        empty={{ icon: 'git-network-outline', title: empty, note: hint }}
      />
    )}
  </View>
);

/**
 * The state line spreads its two texts apart, which puts the status at the start and the amount or
 * action at the end.
 */
const styles = StyleSheet.create({
  list: { gap: spacing.small },
  state: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});

import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { ChipChoices } from '@/ui/forms/Choices';
import { ListRow } from '@/ui/ListRow';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { formatMoney } from '../../money/amounts';
import { titleOf } from '../../orders/orderFacts';
import { orders, ordersLoader } from '../../orders/orders';
import type { BrovikSubletOffer } from '../../records/work/subletOffers';
import type { BrovikSublet } from '../../records/work/sublets';
import { business } from '../../workspace/business/business';
import type { Loader } from '../../workspace/jobs';
import { RecordsStatus } from '../../workspace/screens/RecordsStatus';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { isOver, scopeText } from '../scopes';
import {
  openSection,
  pickOrderForSublet,
  type SubletSection,
  subletDesk,
  subletOffersLoader,
  subletOfOffer,
} from '../subletDesk';
import { inWords } from '../subletSteps';
import { sublets, subletsLoader } from '../sublets';
import { mayBeSublet } from './OrderSublets';
import { StatusText } from './SubletDetails';
import { usePeer } from './usePeer';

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
  const isClosed = ({ status }: { status: string }) => ['declined', 'cancelled'].includes(status);
  const own = offers.filter(({ originBusinessUid }) => originBusinessUid === me);
  const others = offers.filter(({ originBusinessUid }) => originBusinessUid !== me);
  return (
    <>
      <ChipChoices
        choices={sections}
        chosen={section}
        onChoose={(value) => openSection(workspace, value)}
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
          <SubletList
            title="Incoming Sublets"
            note="Accepted Sublets become operational child records here. Open negotiations remain available below for Accept, Counter, or Decline."
            sublets={all.filter((each) => each.receivingBusinessUid === me && !isOver(each))}
            empty="No accepted incoming Sublets"
            hint="Accepted Sublet agreements assigned to this registered T/B will appear here with their production information."
          />
          <OfferList
            title="Negotiations"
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
            title="Closed Negotiations"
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

function EligibleOrders() {
  const workspace = useWorkspace();
  const { businessName, stableShopId } = useSlice(business, (now) => now);
  const all = useSlice(orders, (now) => now.orders);
  const eligible = all.filter(mayBeSublet);
  if (!businessName || !stableShopId) {
    return (
      <EmptyState
        icon="business-outline"
        title="Registered T/B required"
        note="Complete the existing Brovik Manager T/B business profile before Sublet can be used. Sublet will not create a second business credential."
      />
    );
  }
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
        note: [order.serialNo, order.clientName, inWords(order.status)].filter(Boolean).join(' · '),
        onPress: () => pickOrderForSublet(workspace, order.id),
      }))}
    />
  );
}

interface ListProps {
  title: string;
  /** What it holds. */
  note?: string;
  /** Title and text without any. */
  empty: string;
  hint: string;
}

function OfferList({ offers, ...list }: ListProps & { offers: readonly BrovikSubletOffer[] }) {
  const workspace = useWorkspace();
  const peerOf = usePeer();
  const all = useSlice(sublets, (now) => now.sublets);
  return (
    <List
      {...list}
      loader={subletOffersLoader}
      rows={offers.map((offer) => {
        const child = subletOfOffer(all, offer.id);
        const state = child ? `${child.id}: ${inWords(child.status)}` : offer.status;
        return {
          id: offer.id,
          title: `${offer.parentOrderSerial || 'Sublet Offer'} · ${formatMoney(offer.currentAmount)}`,
          note: `${peerOf(offer)} · Round ${offer.currentRound} · ${state}\n${scopeText(offer)}`,
          onPress: () => subletDesk.change(workspace, { openOfferId: offer.id }),
        };
      })}
    />
  );
}

function SubletList({ sublets: shown, ...list }: ListProps & { sublets: readonly BrovikSublet[] }) {
  const workspace = useWorkspace();
  const peerOf = usePeer();
  return (
    <List
      {...list}
      loader={subletsLoader}
      rows={shown.map((sublet) => {
        const { completedAt } = sublet;
        const state = completedAt ? formatMoment(Date.parse(completedAt)) : inWords(sublet.status);
        return {
          id: sublet.id,
          title: `${sublet.id} · ${formatMoney(sublet.agreedAmount)}`,
          note: `${peerOf(sublet)} · Parent ${sublet.parentOrderSerial || sublet.parentOrderId} · ${state}\n${scopeText(sublet) || 'Defined production work'}`,
          onPress: () => subletDesk.change(workspace, { openSubletId: sublet.id }),
        };
      })}
    />
  );
}

interface Row {
  id: string;
  title: string;
  note: string;
  onPress: () => void;
}

interface RowListProps extends ListProps {
  loader: Loader;
  rows: readonly Row[];
}

const List = ({ title, note, empty, hint, loader, rows }: RowListProps) => (
  <View style={styles.list}>
    <View>
      <Text variant="heading">{title}</Text>
      {note && rows.length > 0 && (
        <Text variant="note" color="mutedText">
          {note}
        </Text>
      )}
    </View>
    {rows.length ? (
      <Card padded={false}>
        {rows.map(({ id, ...row }, index) => (
          <ListRow {...row} key={id} inset chevron separator={index > 0} />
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

const styles = StyleSheet.create({ list: { gap: spacing.small } });

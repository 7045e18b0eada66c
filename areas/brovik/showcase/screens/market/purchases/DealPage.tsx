/*
 * Frames a single market agreement as a page, for the buyer's and the seller's side alike. The
 * caller passes an id and a render function; the page finds the agreement in the market slice and
 * calls that function with it. While nothing is found, a status for the market feed takes the
 * place of the content.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { useBack } from '@/navigation/useBack';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { spacing } from '@/ui/theme';
import { labelOfStatus } from '../../../../orders/orderFacts';
import type { BrovikMarketAgreement } from '../../../../records/showcase/market';
import { RecordsStatus } from '../../../../workspace/screens/RecordsStatus';
import { useSlice } from '../../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../../workspace/screens/WorkspacePage';
import { market, marketFeed } from '../../../listings/market';
import { titleOfSale } from '../../../purchases/agreements';
import { colorOfStep } from './SaleParts';

interface DealPageProps {
  title: string;
  id: string;
  /**
   * Runs for the header's back button and is also given to `useBack`, so both ways out do the same
   * thing.
   */
  onBack: () => void;
  /**
   * Called with a deal that was found, so callers needn't deal with a missing one.
   */
  children: (deal: BrovikMarketAgreement) => ReactNode;
}

/** The page of one sale, for one of its sides. */
export function DealPage({ title, id, onBack, children }: DealPageProps) {
  // Looked up by id rather than passed in, so the page follows changes to the agreement in the
  // slice. While it is undefined, the header keeps its title but has no note, state or colour.
  const deal = useSlice(market, (now) => now.marketAgreements.find((each) => each.id === id));
  useBack(onBack);
  return (
    <View style={styles.page}>
      <RecordHeader
        title={title}
        note={deal && titleOfSale(deal)}
        state={deal && labelOfStatus(deal.fulfilmentStatus)}
        stateColor={deal && colorOfStep(deal)}
        onBack={onBack}
      />
      <WorkspacePage>
        {deal ? (
          children(deal)
        ) : (
          <RecordsStatus
            loader={marketFeed}
            records={[]}
            empty={{
              icon: 'bag-outline',
              title: `This ${title.toLowerCase()} can’t be found.`,
              note: 'It may have been cancelled.',
            }}
          />
        )}
      </WorkspacePage>
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, gap: spacing.tiny } });

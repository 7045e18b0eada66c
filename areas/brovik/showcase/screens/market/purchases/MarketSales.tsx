/*
 * Lets a seller carry sold garments from acceptance to dispatch, as a list or one at a time. Both
 * views report the ids they show to `useReportedCases` and render the same `MarketSaleCard`. The
 * card joins the agreement to its request and its order, then offers what the current status
 * allows: finishing an interrupted acceptance, invoicing, filming the packing, or moving to the
 * next step. Packing has to be proved before the button for the next step appears.
 */
import { shortIds } from '@/base/inWords';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { MessageButton } from '../../../../clients/screens/MessageButton';
import { OrderInvoice } from '../../../../money/screens/OrderInvoice';
import { orders } from '../../../../orders/orders';
import { refundFacts } from '../../../../orders/screens/refundFacts';
import { packagingKey, recordPackagingEvidence } from '../../../../proof/handover';
import { BusinessCase, useReportedCases } from '../../../../proof/screens/BusinessCase';
import { FilmStatus, FilmSteps } from '../../../../proof/screens/FilmSteps';
import { Note } from '../../../../proof/screens/Note';
import { BusinessReturn } from '../../../../proof/screens/Returns';
import type { BrovikMarketAgreement } from '../../../../records/showcase/market';
import { acceptJobRequest } from '../../../../requests/acceptance';
import { clientNameOf } from '../../../../requests/businessTerms';
import { jobRequests } from '../../../../requests/jobRequests';
import { isOpenRequest } from '../../../../requests/stages';
import { Section } from '../../../../workspace/screens/Section';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { market } from '../../../listings/market';
import {
  isPackingProved,
  nextFulfilment,
  setMarketFulfilment,
  stepInWords,
} from '../../../purchases/agreements';
import { BuyerInterest } from './BuyerInterest';
import { DealPage } from './DealPage';
import { deliveryOf, SaleSummary } from './SaleParts';

/** Who asks for the seller's garments, and what was sold. */
export function MarketSales() {
  const { me } = useWorkspace();
  const agreements = useSlice(market, (now) => now.marketAgreements);
  // Cut to 20 before the ids are passed on, so cases are asked for just the sales that get a card.
  const sales = agreements.filter(({ sellerUid }) => sellerUid === me).slice(0, 20);
  useReportedCases(
    'market',
    sales.map(({ id }) => id),
  );
  return (
    <>
      <BuyerInterest />
      {sales.length > 0 && (
        <Section title="Market Sales" note="Locked bargains awaiting payment or fulfilment.">
          {sales.map((sale) => (
            <MarketSaleCard key={sale.id} sale={sale} />
          ))}
        </Section>
      )}
    </>
  );
}

/** One sale, to which its order leads. */
export function MarketSaleDetail() {
  const workspace = useWorkspace();
  // The id is read here rather than inside `DealPage` because two things need it: the reported
  // cases and the page itself. Going back empties it.
  const id = useSlice(market, (now) => now.openSaleId);
  useReportedCases('market', [id]);
  return (
    <DealPage
      title="Market Sale"
      id={id}
      onBack={() => market.change(workspace, { openSaleId: '' })}
    >
      {(sale) => <MarketSaleCard sale={sale} />}
    </DealPage>
  );
}

/**
 * Button labels, keyed by the step to be reached and not by the current one. If `nextFulfilment`
 * gains another step, it needs a label here.
 */
const stepLabels = { packaged: 'Mark Packaged', in_transit: 'Mark In Transit' };

/** What the seller does with a sold garment until it has arrived. */
function MarketSaleCard({ sale }: { sale: BrovikMarketAgreement }) {
  const workspace = useWorkspace();
  // Two tasks, so that accepting and fulfilment each have their own busy state and error message.
  // A running acceptance doesn't make the fulfilment button look busy.
  const fulfilment = useTask('Unable to update fulfilment.');
  const accepting = useTask('Unable to accept this request.');
  const { id, packagingEvidenceId, fulfilmentStatus } = sale;
  // May be missing, so the buyer's name is optional: the fact is left out and the message button
  // falls back to "the buyer". If the request is still open although the sale exists, accepting
  // stopped halfway, and "Finish Accepting" runs `acceptJobRequest` on it again.
  const request = useSlice(jobRequests, (now) =>
    now.jobRequests.find((each) => each.id === sale.requestId),
  );
  // Found by its link back to the agreement. Without an order there is neither an invoice nor any
  // refund fact, even while payment is awaited.
  const order = useSlice(orders, (now) => now.orders.find((each) => each.marketAgreementId === id));
  // The second fact uses the delivery method as its label: "Delivery" beside the address, or
  // "Pickup" beside "At your shop" when no address is stored.
  const facts = [
    ...(request ? [{ label: 'Buyer', value: clientNameOf(request) }] : []),
    { label: deliveryOf(sale), value: sale.deliveryAddress || 'At your shop' },
    ...(order ? refundFacts(order) : []),
  ];
  // The step that may follow now, if there is one. Without it both the step button and the
  // recording controls are gone.
  const next = nextFulfilment(sale);
  // Asked separately from `packagingEvidenceId`, because the two can differ: the packing may count
  // as proved while the sale has no evidence id yet. The step button then shows, and the recording
  // controls stay but turn quiet.
  const isProved = isPackingProved(workspace, sale);
  // Names the film of this one sale. `FilmSteps` and `FilmStatus` must get the same key to speak
  // of the same recording.
  const filmKey = packagingKey('market', id);
  // The conditions below work together. If the next step is 'packaged' and nothing is proved, the
  // seller sees the recording controls and no step button. If it is 'in_transit' without proof,
  // the warning is added. Once an evidence id is stored, the note replaces both the controls and
  // the film status. A retry calls the same function as a recording, with a final `true`.
  return (
    <SaleSummary sale={sale} note={stepInWords(sale.paymentStatus)}>
      <Facts tight facts={facts} />
      <MessageButton
        partner={{ uid: sale.buyerUid, name: request ? clientNameOf(request) : 'the buyer' }}
      />
      {request && isOpenRequest(request) && (
        <>
          <Text variant="note" color="mutedText">
            This sale was interrupted while you accepted it.
          </Text>
          <Button
            label="Finish Accepting"
            busy={accepting.isBusy}
            onPress={() => void accepting.run(() => acceptJobRequest(workspace, request))}
          />
        </>
      )}
      {order && fulfilmentStatus === 'awaiting_payment' && <OrderInvoice order={order} />}
      {packagingEvidenceId && (
        <Note
          isDone
          title="Packaging evidence complete · immutable"
          text={`Evidence ID ${shortIds(packagingEvidenceId)}`}
        />
      )}
      {next === 'in_transit' && !isProved && (
        <Text variant="note" color="dangerText">
          Packaging evidence is missing. In Transit is blocked.
        </Text>
      )}
      {next && isProved && (
        <Button
          label={stepLabels[next]}
          busy={fulfilment.isBusy}
          onPress={() => void fulfilment.run(() => setMarketFulfilment(workspace, sale, next))}
        />
      )}
      {next && !packagingEvidenceId && (
        <FilmSteps
          filmKey={filmKey}
          isQuiet={isProved}
          label="Record Packaging Video"
          retryLabel="Retry Retained Video Upload"
          onRecord={() => void recordPackagingEvidence(workspace, 'market', sale)}
          onRetry={() => void recordPackagingEvidence(workspace, 'market', sale, true)}
        />
      )}
      {!packagingEvidenceId && <FilmStatus filmKey={filmKey} />}
      {fulfilmentStatus === 'in_transit' && (
        <Text variant="note" color="softText">
          Waiting for buyer to acknowledge receipt with governed opening evidence.
        </Text>
      )}
      <BusinessCase type="market" transaction={sale} />
      <BusinessReturn type="market" id={id} />
    </SaleSummary>
  );
}

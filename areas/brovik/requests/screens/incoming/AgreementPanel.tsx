/*
 * Shows the business the terms of one request and the answers it can give at the current state of
 * the bargain. What is stored comes from termsOf, what is being typed from a draft in the bargains
 * slice; the fields and the answer buttons read that same draft, so an edit above changes the
 * buttons below. The negotiation state decides the intro, whether fields can be edited and which
 * answers appear. Jobs and market garments share this path but differ in wording and in how the
 * total is made.
 */
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { TermField, TermsAnswers, TermsCard, TermsTotal } from '@/ui/forms/Terms';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { computeMarketCharges } from '../../../policies/charges';
import { policies } from '../../../policies/policies';
import { formatAmount } from '../../../records/money/formatAmount';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { acceptJobRequest } from '../../acceptance';
import { bargains, draftOf, editTerms } from '../../bargains';
import { declineJobRequest, proposeJobTerms } from '../../businessTerms';
import { amountOf, isFixedPrice, type RequestTerms, type TypedTerms, termsOf } from '../../terms';
import { TermFields } from '../TermFields';

interface AgreementPanelProps {
  request: BrovikJobRequest;
}

/** The business's side of the bargain. */
export function AgreementPanel({ request }: AgreementPanelProps) {
  const workspace = useWorkspace();
  const terms = termsOf(request);
  const drafts = useSlice(bargains, (now) => now.drafts);
  const { typed } = draftOf(drafts, request);
  const isAgreed = terms.negotiation === 'approved';
  // While the client decides, there is nothing to send.
  const isFixed = isAgreed || terms.negotiation === 'proposed';
  // Fabric counts only if the terms include it: a price of 20000 and a fabric cost of 5000 make
  // 25000 with fabric and 20000 without, even if a cost is still in the draft. Market garments
  // don't show this sum, as MarketTotal works out its own.
  const total = amountOf(typed.price) + (terms.hasFabric ? amountOf(typed.fabricCost) : 0);
  const edit = (edits: Partial<TypedTerms>) => editTerms(workspace, request, edits);
  // TermFields gets null in place of the draft while the terms are fixed.
  return (
    <TermsCard isAgreed={isAgreed}>
      <SectionLabel>{captionOf(request, terms)}</SectionLabel>
      <Text variant="note" color="softText">
        {introOf(request, terms)}
      </Text>
      {request.marketSoldOut && (
        <Text variant="label" color="dangerText">
          This garment is sold out. You can accept once you have it in stock again.
        </Text>
      )}
      <TermFields
        terms={terms}
        typed={isFixed ? null : typed}
        onEdit={edit}
        total={
          terms.isMarket ? (
            <MarketTotal request={request} typed={typed} isFixed={isFixed} onEdit={edit} />
          ) : (
            <TermsTotal label="Total" value={formatAmount(total)} />
          )
        }
      />
      <Answers request={request} terms={terms} />
    </TermsCard>
  );
}

function captionOf(request: BrovikJobRequest, { isMarket }: RequestTerms): string {
  if (!isMarket) return 'PRE-ACCEPTANCE AGREEMENT';
  return isFixedPrice(request) ? 'FIXED-PRICE MARKET SALE' : 'MARKET BARGAIN';
}

function introOf(request: BrovikJobRequest, { isMarket, negotiation, version }: RequestTerms) {
  // This comes before the negotiation states, so a fixed-price sale keeps this text even once it
  // is approved and doesn't speak of a bargain.
  if (isFixedPrice(request)) {
    return 'The buyer requested this garment at the T/B stated fixed price. Bargaining is disabled. Accept to lock the sale and continue to PI / Cofra.';
  }
  if (negotiation === 'approved') {
    return isMarket
      ? 'Buyer approved this Market bargain. Accept it to lock the agreement and continue to PI / Cofra.'
      : 'Client approved these pricing and withdrawal terms. The job can now be accepted.';
  }
  // This has to stand before the test for rounds: a declined offer at version 2 would otherwise
  // read as plain round 2, and the business wouldn't learn that a new price is expected.
  if (negotiation === 'declined') {
    return 'The buyer offered less than the price that you decline below. They have been told. Send your next price.';
  }
  if (version > 0) {
    return isMarket
      ? `Market bargain round ${version}. Review or revise the garment, delivery and governed charge terms.`
      : `Negotiation round ${version}. Review or revise the terms before sending.`;
  }
  return isMarket
    ? 'Set the garment price, delivery fee where applicable, and tax choice before sending the first Market proposal.'
    : 'Set the pricing and withdrawal terms before the job can be accepted.';
}

interface MarketTotalProps {
  request: BrovikJobRequest;
  typed: TypedTerms;
  isFixed: boolean;
  onEdit: (edits: Partial<TypedTerms>) => void;
}

/** A garment of the market also has taxes, charges and perhaps a delivery. */
function MarketTotal({ request, typed, isFixed, onEdit }: MarketTotalProps) {
  // Following the policies makes the charges change with the rules, and not just with the typed
  // amounts.
  const rules = useSlice(policies, (now) => now);
  const { isDelivered } = termsOf(request);
  const charges = computeMarketCharges(rules, {
    garmentAmount: amountOf(typed.price),
    deliveryMethod: isDelivered ? 'delivery' : 'pickup',
    deliveryFee: amountOf(typed.deliveryFee),
    applyVat: typed.applyVat,
  });
  const address = request.marketDeliveryAddress;
  // The delivery fee stays open for a fixed-price sale even when isFixed is true, because there
  // the garment price is settled and the fee is not. For a bargain that is approved or proposed,
  // the field is gone. The tax choice has no such exception.
  return (
    <>
      <Facts
        tight
        facts={[
          { label: 'BUYER FULFILMENT', value: isDelivered ? 'Delivery' : 'Pickup' },
          ...(isDelivered
            ? [{ label: 'Address', value: address || 'Buyer delivery address missing' }]
            : []),
        ]}
      />
      {isDelivered && (!isFixed || isFixedPrice(request)) && (
        <TermField
          label="Delivery Fee"
          unit="₦"
          value={typed.deliveryFee}
          onChangeText={(deliveryFee) => onEdit({ deliveryFee })}
        />
      )}
      {!isFixed && (
        <Segments
          segments={[
            { value: 'on', label: 'Tax Enabled' },
            { value: 'off', label: 'Tax Disabled' },
          ]}
          selected={typed.applyVat ? 'on' : 'off'}
          onSelect={(choice) => onEdit({ applyVat: choice === 'on' })}
        />
      )}
      <TermsTotal label="Cofra Amount Due" value={formatAmount(charges.total)} />
      <Text variant="note" color="mutedText">
        {[
          `Garment ${formatAmount(charges.garmentAmount)}`,
          `Tax ${formatAmount(charges.vatAmount)}`,
          `Vantic ${formatAmount(charges.vanticAmount)}`,
        ].join(' · ')}
      </Text>
      {isDelivered && (
        <Text variant="note" color="mutedText">
          {`Delivery ${formatAmount(charges.deliveryFee)} · DGC ${formatAmount(charges.dgcAmount)}`}
        </Text>
      )}
      <SectionLabel>FULL PAYMENT · COFRA</SectionLabel>
    </>
  );
}

interface AnswersProps extends AgreementPanelProps {
  terms: RequestTerms;
}

/** What the business can do now. Changed terms can't be accepted, only sent. */
function Answers({ request, terms: { isMarket, negotiation } }: AnswersProps) {
  const workspace = useWorkspace();
  const drafts = useSlice(bargains, (now) => now.drafts);
  const { isChanged } = draftOf(drafts, request);
  // Accepting and proposing share this one task, so while either runs, the buttons for both are
  // busy or disabled. Declining doesn't run through it and is merely disabled meanwhile.
  const answering = useTask('Your answer could not be sent.');
  // Being sold out takes away accepting but not declining or sending a proposal.
  const canAccept = !request.marketSoldOut;
  const accept = () => void answering.run(() => acceptJobRequest(workspace, request));
  const propose = () => void answering.run(() => proposeJobTerms(workspace, request));
  const decline = (
    <Button
      kind="quiet"
      label="Decline"
      disabled={answering.isBusy}
      onPress={() => declineJobRequest(workspace, request)}
    />
  );
  if (negotiation === 'approved') {
    const label = isFixedPrice(request)
      ? 'Accept Fixed Price Sale'
      : isMarket
        ? 'Accept Bargain'
        : 'Accept Job';
    return (
      <TermsAnswers>
        {decline}
        {canAccept && <Button label={label} busy={answering.isBusy} onPress={accept} />}
      </TermsAnswers>
    );
  }
  // The draft decides which answer leads. Unchanged, accepting the counter is offered and the
  // counter button is quiet; once a price is edited, accepting disappears and the counter button
  // is filled. While a task runs, the leading button shows it as busy and the quiet one is just
  // disabled.
  if (negotiation === 'countered') {
    return (
      <TermsAnswers>
        <Button
          kind={isChanged ? 'filled' : 'quiet'}
          label={isMarket ? 'Counter Price' : 'Counter Offer'}
          busy={isChanged && answering.isBusy}
          disabled={!isChanged && answering.isBusy}
          onPress={propose}
        />
        {!isChanged && canAccept && (
          <Button
            label={isMarket ? 'Accept Market Counter' : 'Accept Counter'}
            busy={answering.isBusy}
            onPress={accept}
          />
        )}
      </TermsAnswers>
    );
  }
  if (negotiation === 'proposed') {
    return (
      <Text variant="label" color="negotiating">
        {isMarket
          ? 'Market proposal sent — waiting for Buyer response'
          : 'Proposal sent — waiting for Client response'}
      </Text>
    );
  }
  // What is left are the states in which the business has the next word, such as before a first
  // proposal or after it has declined an offer.
  return (
    <TermsAnswers>
      {decline}
      <Button
        label={isMarket ? 'Send Market Proposal' : 'Send Proposal to Client'}
        busy={answering.isBusy}
        onPress={propose}
      />
    </TermsAnswers>
  );
}

/*
 * Shows the client the current round of terms and takes the answer. `termsOf` turns the request
 * into terms, which decide whether the card appears, which sentence it shows and whether answers
 * are offered. A counter offer is typed into a draft in the `bargains` slice, and `TermFields`
 * switches from facts to inputs while that draft is being edited. Sending and approving go through
 * `clientTerms`, and the card then follows the request it is given.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { numberOf } from '@/base/fields';
import { useTask } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { DoublePressShield } from '@/ui/DoublePressShield';
import { TermsAnswers, TermsCard, TermsTotal } from '@/ui/forms/Terms';
import { Icon } from '@/ui/Icon';
import { Facts } from '@/ui/records/Facts';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { sizes, spacing } from '@/ui/theme';
import { formatAmount } from '../../records/money/formatAmount';
import type { BrovikJobRequest } from '../../records/work/jobRequests';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { bargains, draftOf, dropTerms, editTerms } from '../bargains';
import { approveJobTerms, counterJobTerms } from '../clientTerms';
import { isFixedPrice, type RequestTerms, termsOf } from '../terms';
import { TermFields } from './TermFields';

interface JobTermsCardProps {
  request: BrovikJobRequest;
}

/** What the tailor has proposed, and the client's answer. Nothing before the first proposal. */
export function JobTermsCard({ request }: JobTermsCardProps) {
  const workspace = useWorkspace();
  const drafts = useSlice(bargains, (now) => now.drafts);
  const [isOpen, setOpen] = useState(true);
  const terms = termsOf(request);
  const { isMarket, negotiation, version } = terms;
  // A fixed price leaves nothing to bargain about. The hooks stand above this return, because
  // React needs them in the same order on every render.
  if (version <= 0 || negotiation === 'open' || isFixedPrice(request)) return null;
  const draft = draftOf(drafts, request);
  // A draft counts only while a proposal is open: once the request moves on, the inputs close even
  // if the draft is still there. While countering, the card is held open and its head can't be
  // pressed, so typed terms don't get folded away.
  const isCountering = draft.isEditing && negotiation === 'proposed';
  const kind = isMarket ? 'MARKET BARGAIN' : 'JOB TERMS';
  return (
    <TermsCard isAgreed={negotiation === 'approved' || negotiation === 'accepted'}>
      <Touchable
        aria-expanded={isOpen || isCountering}
        disabled={isCountering}
        onPress={() => setOpen(!isOpen)}
        style={styles.head}
      >
        <SectionLabel style={styles.fill}>{`${kind} · ROUND ${version}`}</SectionLabel>
        <Icon name={isOpen || isCountering ? 'chevron-up' : 'chevron-down'} color="mutedText" />
      </Touchable>
      <Text variant="note" color="softText">
        {stateOf(terms)}
      </Text>
      {(isOpen || isCountering) && (
        <>
          <TermFields
            terms={terms}
            typed={isCountering ? draft.typed : null}
            onEdit={(edits) => editTerms(workspace, request, edits)}
            fabricLabel="Fabric Cost"
            total={!isCountering && <Total request={request} terms={terms} />}
          />
          {negotiation === 'proposed' && <Answers request={request} isCountering={isCountering} />}
        </>
      )}
      {/* "Cancel" takes the place of "Counter Offer". */}
      <DoublePressShield page={isCountering} />
    </TermsCard>
  );
}

/**
 * Each pair holds the words for a tailoring job first and those for a market purchase second;
 * `stateOf` picks by that position.
 */
const states = {
  accepted: [
    'Agreement complete. The tailor accepted the approved terms and the job is moving to the order stage.',
    'Market agreement complete. The T/B accepted the bargain and the purchase is moving to PI and Cofra.',
  ],
  approved: [
    'You approved these terms. Waiting for the tailor to accept the job.',
    'You approved this Market bargain. Waiting for the T/B to conclude the agreement.',
  ],
  countered: [
    'Your counter offer has been sent. Waiting for the tailor.',
    'Your garment-price counter has been sent. Waiting for the T/B.',
  ],
  declined: [
    'Your offer was declined. The next one comes from the tailor.',
    'Your offer was declined, as it is less than the T/B accepts. The next price comes from them.',
  ],
  proposed: [
    'The tailor sent pricing and withdrawal terms for your approval.',
    'The T/B sent garment, delivery and governed charge terms for your approval.',
  ],
};

/**
 * `open` has no words of its own and borrows those of `proposed`. The card returns before it gets
 * here with an open bargain.
 */
const stateOf = ({ negotiation, isMarket }: RequestTerms): string =>
  states[negotiation === 'open' ? 'proposed' : negotiation][isMarket ? 1 : 0] ?? '';

/**
 * A job shows one total from its terms. A market purchase lists its charges and the amount due,
 * while the garment price itself already stands above in `TermFields`.
 */
function Total({ request, terms }: JobTermsCardProps & { terms: RequestTerms }) {
  if (!terms.isMarket) {
    return (
      <>
        <TermsTotal label="Total" value={formatAmount(terms.total)} />
        <Text variant="note" color="mutedText">
          Tax and Orvanta’s service charges are added on the invoice.
        </Text>
      </>
    );
  }
  const { marketVatAmount: tax, marketDgcAmount: dgc } = request;
  // The last value decides whether a row is shown and also whether it is added up. Tax and DGC are
  // left out at zero, Vantic is listed even then, and delivery appears only if the garment is
  // delivered.
  const rows: [label: string, amount: number, isShown: boolean][] = [
    ['Tax', tax, tax > 0],
    ['Vantic', request.marketVanticAmount, true],
    ['Delivery', request.marketDeliveryFee, terms.isDelivered],
    ['DGC', dgc, dgc > 0],
  ];
  const shown = rows.filter(([, , isShown]) => isShown);
  // Starts from the garment price: 10,000 with Vantic 200, no tax or DGC and pickup gives 10,200,
  // even if the request has a delivery fee. The sum is shown only when the request has no grand
  // total or it is 0.
  const sum = shown.reduce((total, [, amount]) => total + amount, numberOf(terms.price));
  const place = terms.isDelivered
    ? `Delivery to: ${request.marketDeliveryAddress || 'address required'}`
    : 'Pickup selected';
  return (
    <>
      <Facts
        tight
        facts={shown.map(([label, amount]) => ({ label, value: formatAmount(amount) }))}
      />
      <TermsTotal label="Cofra Amount Due" value={formatAmount(request.marketGrandTotal || sum)} />
      <Text variant="note" color="mutedText">{`${place} · Full payment through Cofra`}</Text>
    </>
  );
}

/**
 * Offers "Cancel" and sending while countering, otherwise countering and approval. Both pairs
 * share one task, so while an answer is on its way the quiet button is disabled and the draft
 * can't be dropped under it.
 */
function Answers({ request, isCountering }: JobTermsCardProps & { isCountering: boolean }) {
  const workspace = useWorkspace();
  const answering = useTask('Your answer could not be sent.');
  const { isMarket } = termsOf(request);
  if (isCountering) {
    return (
      <TermsAnswers>
        <Button
          kind="quiet"
          label="Cancel"
          disabled={answering.isBusy}
          onPress={() => dropTerms(workspace, request.id)}
        />
        <Button
          label={isMarket ? 'Send Market Counter' : 'Send Counter Offer'}
          busy={answering.isBusy}
          onPress={() => void answering.run(() => counterJobTerms(workspace, request))}
        />
      </TermsAnswers>
    );
  }
  // Countering passes no edits here; what the client types comes later through `onEdit` of
  // `TermFields`.
  return (
    <TermsAnswers>
      <Button
        kind="quiet"
        label={isMarket ? 'Counter Price' : 'Counter Offer'}
        disabled={answering.isBusy}
        onPress={() => editTerms(workspace, request)}
      />
      <Button
        label={isMarket ? 'Accept Bargain' : 'Approve Terms'}
        busy={answering.isBusy}
        onPress={() => void answering.run(() => approveJobTerms(workspace, request))}
      />
    </TermsAnswers>
  );
}

/**
 * The head is at least as high as a finger needs, and the negative margin takes part of that
 * height back from the layout.
 */
const styles = StyleSheet.create({
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.small,
    minHeight: sizes.touch,
    marginVertical: -spacing.small,
  },
  fill: { flex: 1 },
});

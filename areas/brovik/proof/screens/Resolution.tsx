/*
 * Guides a client through receiving an order or a purchase and, from the same card, to returns and
 * problem reports. Resolution puts the parts together; Receipt shows one state of the receipt at a
 * time, found by a chain of early returns. The transaction says whether it is confirmed, the
 * receipts store whether the panel is open, and the film store whether a video is stored. The
 * buttons call functions that work on these, and the screen follows the stores.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { timeOf } from '@/base/fields';
import { shortIds } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { hasLeft, isRefunded } from '../../orders/orderFacts';
import type { TransactionType } from '../../records/proof/evidence';
import type { Transaction } from '../../records/proof/transactions';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  describeEligibility,
  eligibility,
  refreshTransactionEligibility,
  transactionKey,
} from '../eligibility';
import { receiptVideoRequired } from '../handover';
import {
  confirmReceipt,
  receiptKey,
  receipts,
  recordReceiptEvidence,
  recoverReceiptEvidence,
  retryReceiptEvidence,
  wasHandedOver,
} from '../receipts';
import { EndedCases, useEligibility } from './BusinessCase';
import { FilmStatus, FilmSteps, useFilm } from './FilmSteps';
import { Note } from './Note';
import { ReportButton } from './ReportButton';
import { ClientReturn } from './Returns';

/**
 * Wording for the two types of transaction. Both entries need the same keys, since Resolution and
 * Receipt look them up by type without a fallback. The waiting text is itself the fallback for
 * when whyNothingComes has no better reason.
 */
const texts = {
  order: {
    about:
      'Receipt evidence, policy eligibility and any Tovrin problem report stay attached to this Order.',
    waiting:
      'Waiting for the T/B governed Dispatch / Pickup Handover. Receipt recording becomes available after handover.',
    begin: 'Receive Order',
    explanation:
      'Record the opening/receipt video from Orvanta before confirming receipt. After the evidence upload succeeds, review it and tap Confirm Receipt. The receipt timestamp is locked only at confirmation.',
    film: 'Record Opening / Receipt Video',
    eligibility: 'Policy eligibility',
  },
  market: {
    about:
      'Receipt evidence, policy eligibility and any Tovrin problem report remain attached to this Market purchase.',
    waiting:
      'Receipt evidence becomes available after the T/B marks the governed package In Transit.',
    begin: 'Package Received',
    explanation:
      'Record the opening video inside Orvanta. After the immutable evidence upload succeeds, tap Confirm Receipt. Only then does the purchase become Delivered.',
    film: 'Record Opening Video',
    eligibility: 'Return eligibility',
  },
};

interface ResolutionProps {
  type: TransactionType;
  transaction: Transaction;
  /** The seller has sent it. */
  isOnItsWay: boolean;
}

/** What a client can do once an order is finished. */
export const OrderResolution = ({ order }: { order: BrovikOrder }) => (
  <Resolution type="order" transaction={order} isOnItsWay={hasLeft(order)} />
);

/** The buyer's side of receiving something, complaining of it and giving it back. */
export function Resolution({ type, transaction, isOnItsWay }: ResolutionProps) {
  const workspace = useWorkspace();
  const { id } = transaction;
  // Undefined as long as the store has no entry for this type and ID, hence the optional access at
  // the report button.
  const found = useSlice(
    eligibility,
    (now) => now.transactionEligibility[transactionKey(type, id)],
  );
  // Nothing it returns is used here; the text shown comes from the store entry read above.
  useEligibility(type, transaction);
  return (
    <Card style={styles.card}>
      <View>
        <CardTitle>Resolution & Return</CardTitle>
        <Text variant="note" color="mutedText">
          {texts[type].about}
        </Text>
        <Text variant="note" color="mutedText">
          Tovrin is Orvanta’s customer care.
        </Text>
      </View>
      <Receipt type={type} transaction={transaction} isOnItsWay={isOnItsWay} />
      <Note title={texts[type].eligibility} text={describeEligibility(type, transaction, found)}>
        <Button
          compact
          kind="link"
          label="Refresh from Orvanta"
          style={styles.link}
          onPress={() => {
            // Neither call is awaited, so the second starts without waiting for the first to
            // finish.
            void workspace.refresh();
            void refreshTransactionEligibility(workspace, type, id);
          }}
        />
      </Note>
      <ClientReturn type={type} id={id} />
      <ReportButton
        type={type}
        transaction={transaction}
        label={found?.eligibilityPreservedByActiveCase ? 'Open Tovrin Case' : 'Report a Problem'}
      />
      <EndedCases type={type} id={id} />
    </Card>
  );
}

function Receipt({ type, transaction, isOnItsWay }: ResolutionProps) {
  const workspace = useWorkspace();
  const key = receiptKey(type, transaction.id);
  // Only true opens the panel; a missing entry counts as shut.
  const isOpen = useSlice(receipts, (now) => now.receiptPanelOpen[key] === true);
  // The hooks stand above the first return, as the branches below can change from one render to
  // the next. isBusy also drives the confirm buttons, not just the filming.
  const { isBusy, isStored } = useFilm(key);
  const { waiting, begin, explanation, film } = texts[type];
  // Checked first, because a confirmed receipt ends the matter whatever the other states say.
  if (transaction.receiptConfirmedAt) {
    // May be absent, since the branch for something handed over offers confirming without asking
    // for a film.
    const { receiptEvidenceId } = transaction;
    return (
      <Note
        isDone
        title="Receipt confirmed · timestamp locked"
        text={formatMoment(timeOf(transaction.receiptConfirmedAt))}
      >
        {receiptEvidenceId && (
          <Text variant="caption" color="mutedText">
            Opening evidence: {shortIds(receiptEvidenceId)}
          </Text>
        )}
      </Note>
    );
  }
  // Comes before isOnItsWay, so something already handed over can be confirmed at once, without
  // opening the panel or filming, whatever that flag says.
  if (wasHandedOver(transaction)) {
    return (
      <>
        <Note
          text={
            isHeld(transaction)
              ? 'The T/B has handed this to you. Once you confirm that you have it, the T/B gets the money that Orvanta holds for it.'
              : 'The T/B has handed this to you. Confirm that you have it.'
          }
        />
        <Button
          label="I Have This Garment"
          busy={isBusy}
          busyLabel="Confirming…"
          onPress={() => void confirmReceipt(workspace, type, transaction)}
        />
        <FilmStatus filmKey={key} />
      </>
    );
  }
  // From here on it is neither confirmed nor handed over. Unless the seller has sent it, there is
  // nothing to press, only the reason: a refund, a cancellation or the usual waiting text.
  if (!isOnItsWay) {
    return <Note text={whyNothingComes(transaction) ?? waiting} />;
  }
  if (!isOpen) {
    return (
      <>
        <Note
          title="Do you have it?"
          text={
            isHeld(transaction)
              ? 'Then confirm the receipt, so that the tailor gets the money that Orvanta keeps.'
              : 'Then confirm the receipt.'
          }
        />
        <Button
          label={begin}
          onPress={() => void recoverReceiptEvidence(workspace, type, transaction)}
        />
      </>
    );
  }
  // With a stored film the steps for filming give way to the confirm button, so the two aren't
  // offered together. For the same reason a retry offered here concerns a film kept on the device,
  // not a stored one.
  return (
    <>
      {!receiptVideoRequired(workspace, transaction) && (
        <Note
          title="Receipt Governance"
          text="Current policy does not require opening video, but receipt confirmation must still be performed through the governed I/C receipt path."
        />
      )}
      <Note title="Open the package while recording" text={explanation} />
      {isStored ? (
        <>
          {isHeld(transaction) && (
            <Text variant="note" color="softText">
              Once you confirm, the tailor gets the money that Orvanta holds for this.
            </Text>
          )}
          <Button
            label="Confirm Receipt"
            busy={isBusy}
            busyLabel="Confirming…"
            onPress={() => void confirmReceipt(workspace, type, transaction)}
          />
        </>
      ) : (
        <FilmSteps
          filmKey={key}
          label={film}
          retryLabel="Retry Retained Video Upload"
          onRecord={() => void recordReceiptEvidence(workspace, type, transaction)}
          onRetry={() => void retryReceiptEvidence(workspace, type, transaction)}
        />
      )}
      <FilmStatus filmKey={key} />
    </>
  );
}

/** The client has paid in Cofra, and nobody has released the money yet. */
const isHeld = (transaction: Transaction) =>
  'financialStatus' in transaction
    ? transaction.financialStatus === 'paid_funds_governed'
    : transaction.paymentStatus === 'paid';

/**
 * Gives a reason only for goods that won't come, and undefined otherwise, which the caller
 * replaces with its waiting text.
 */
function whyNothingComes(transaction: Transaction): string | undefined {
  // Tested before the cancellation, so that someone refunded on a cancelled order reads about the
  // money.
  if (isRefunded(transaction)) return 'You have got the money back. Nothing will be sent.';
  // The two kinds of transaction name their state differently; the 'in' test picks the field that
  // exists and narrows the type for it.
  const state = 'status' in transaction ? transaction.status : transaction.fulfilmentStatus;
  if (state === 'cancelled') return 'This is cancelled. Nothing will be sent.';
}

/**
 * Without side padding of its own the link lines up with the text of the note.
 */
const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  link: { alignSelf: 'flex-start', paddingHorizontal: 0 },
});

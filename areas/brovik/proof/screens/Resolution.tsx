import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { timeOf } from '@/base/fields';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { visitClientOrders } from '../../orders/clientOrders';
import type { BrovikOrder } from '../../records/work/orders';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import {
  describeEligibility,
  eligibility,
  refreshTransactionEligibility,
  transactionKey,
} from '../eligibility';
import { hasLeft } from '../handover';
import {
  confirmReceipt,
  receiptKey,
  receipts,
  recordReceiptEvidence,
  recoverReceiptEvidence,
  retryReceiptEvidence,
} from '../receipts';
import { FilmStatus, FilmSteps, useFilm } from './FilmSteps';
import { Note } from './Note';
import { ReportButton } from './ReportButton';
import { ClientReturn } from './Returns';

/** What a client can do once an order is finished. */
export function Resolution({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const { id } = order;
  const found = useSlice(
    eligibility,
    (now) => now.transactionEligibility[transactionKey('order', id)],
  );
  useEffect(() => {
    void refreshTransactionEligibility(workspace, 'order', id);
  }, [workspace, id]);
  return (
    <Card style={styles.card}>
      <View>
        <Text variant="heading">Resolution & Return</Text>
        <Text variant="note" color="mutedText">
          Receipt evidence, policy eligibility and any Tovrin problem report stay attached to this
          Order.
        </Text>
      </View>
      <Receipt order={order} />
      <Note title="Policy eligibility" text={describeEligibility('order', order, found)}>
        <Button
          compact
          kind="link"
          label="Refresh from Orvanta"
          style={styles.link}
          onPress={() => {
            visitClientOrders(workspace);
            void refreshTransactionEligibility(workspace, 'order', id);
          }}
        />
      </Note>
      <ClientReturn id={id} />
      <ReportButton order={order} label="Report a Problem" />
    </Card>
  );
}

function Receipt({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const key = receiptKey('order', order.id);
  const isOpen = useSlice(receipts, (now) => now.receiptPanelOpen[key] === true);
  const { isBusy, isStored } = useFilm(key);
  if (order.receiptConfirmedAt) {
    const { receiptEvidenceId } = order;
    return (
      <Note
        isDone
        title="Receipt confirmed · timestamp locked"
        text={formatMoment(timeOf(order.receiptConfirmedAt))}
      >
        {receiptEvidenceId && (
          <Text variant="caption" color="mutedText">
            Opening evidence: {receiptEvidenceId}
          </Text>
        )}
      </Note>
    );
  }
  if (!hasLeft(order)) {
    return (
      <Note text="Waiting for the T/B governed Dispatch / Pickup Handover. Receipt recording becomes available after handover." />
    );
  }
  if (!isOpen) {
    return (
      <Button
        label="Receive Order"
        onPress={() => void recoverReceiptEvidence(workspace, 'order', order)}
      />
    );
  }
  return (
    <>
      <Note
        title="Open the package while recording"
        text="Record the opening/receipt video from Orvanta before confirming receipt. After the evidence upload succeeds, review it and tap Confirm Receipt. The receipt timestamp is locked only at confirmation."
      />
      {isStored ? (
        <Button
          label="Confirm Receipt"
          busy={isBusy}
          busyLabel="Confirming…"
          onPress={() => void confirmReceipt(workspace, 'order', order)}
        />
      ) : (
        <FilmSteps
          filmKey={key}
          label="Record Opening / Receipt Video"
          retryLabel="Retry Retained Video Upload"
          onRecord={() => void recordReceiptEvidence(workspace, 'order', order)}
          onRetry={() => void retryReceiptEvidence(workspace, 'order', order)}
        />
      )}
      <FilmStatus filmKey={key} />
    </>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  link: { alignSelf: 'flex-start', paddingHorizontal: 0 },
});

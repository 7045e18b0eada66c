/*
 * Shows a proforma invoice from a message, along with its present state. The message supplies the
 * details and a reference; useInvoice follows the state by that reference, and the result is
 * handed to InvoiceCard and spokenInvoice by whoever draws the message. The button leaves the
 * reference in the inbox and goes to the services tab.
 */
import { useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { ChatMessage } from '@/areas/messages/records';
import { fieldsOf, firstText } from '@/base/fields';
import { formatAmount } from '@/base/money';
import { inbox } from '@/navigation/inbox';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { followInvoice, type InvoiceState, type ShownInvoice } from '../../invoiceStates';
import { useChatScreen } from '../chatContext';
import { CardBubble } from './CardBubble';

/**
 * Messages of either type are read and drawn in the same way.
 */
const types = ['brovik_proforma_invoice', 'cofra_proforma_card'];

export const isInvoice = ({ type }: ChatMessage): boolean => types.includes(type ?? '');

/**
 * The other states have no entry: 'open' gets its PAY badge in the card, for the receiver only,
 * and 'waiting' gets a note instead.
 */
const badges: Partial<Record<InvoiceState, { label: string }>> = {
  paid: { label: 'PAID' },
  refunded: { label: 'REFUNDED' },
  cancelled: { label: 'CANCELLED' },
};

/**
 * The fields of proformaCard are spread last and win over those around it: a total of 100 outside
 * and 120 inside gives 120.
 */
const invoiceIn = ({ metadata }: ChatMessage) => {
  const fields = fieldsOf(metadata);
  return { ...fields, ...fieldsOf(fields.proformaCard) };
};

const referenceOf = (message: ChatMessage) =>
  firstText(invoiceIn(message), 'cofraReference', 'masterRef');

/** The price may have changed since the message. */
const totalOf = (message: ChatMessage, shown: ShownInvoice | null) => {
  // The followed price comes first, then the message's total, then its totalAmount. As ?? passes
  // over only null and undefined, a total of 0 is kept.
  const { total, totalAmount } = fieldsOf(invoiceIn(message));
  return formatAmount(shown?.total ?? total ?? totalAmount);
};

/** "Proforma Invoice, ₦89,385, paid", for screen readers. */
export const spokenInvoice = (message: ChatMessage, shown: ShownInvoice | null): string =>
  [
    'Proforma Invoice',
    totalOf(message, shown),
    shown?.state === 'waiting' ? 'not open for payment' : shown?.state,
  ]
    .filter(Boolean)
    .join(', ');

/** How the invoice in a message stands. Null until the server has said it, and for other messages. */
export function useInvoice(message: ChatMessage): ShownInvoice | null {
  // Empty for other messages, which turns the effect off. The check can't be an early return,
  // since hooks have to run in the same order on each render.
  const reference = isInvoice(message) ? referenceOf(message) : '';
  const [shown, show] = useState<ShownInvoice | null>(null);
  // What followInvoice returns becomes the effect's cleanup, so React calls it when the reference
  // changes or the message leaves the screen.
  useEffect(() => (reference ? followInvoice(reference, show) : undefined), [reference]);
  return shown;
}

interface InvoiceCardProps {
  message: ChatMessage;
  isOwn: boolean;
  ownColor: string;
  /**
   * Null while the state isn't known. The card then has no badge and no note, but a receiver can
   * still open the invoice if it has a reference.
   */
  invoice?: ShownInvoice | null;
}

/** An invoice from a tailor, which leads to where it is paid. */
export function InvoiceCard({ message, isOwn, ownColor, invoice = null }: InvoiceCardProps) {
  const router = useRouter();
  const { conversationId } = useChatScreen().chat;
  const reference = referenceOf(message);
  const garment = firstText(invoiceIn(message), 'garment');
  const state = invoice?.state;

  function openInvoice() {
    // Left before the move to the other tab, so it is there when that screen looks. The origin
    // records which chat the user came from.
    inbox.leave({
      pendingOpenCofra: true,
      pendingCofraReceivableRef: reference,
      pendingCofraOrigin: { conversationId },
    });
    router.push('/(tabs)/services');
  }

  // The sender never gets the button. For the receiver only 'waiting' or a missing reference takes
  // it away, so a paid or cancelled invoice can still be viewed.
  return (
    <CardBubble isOwn={isOwn} ownColor={ownColor} source="BROVIK MANAGER · COFRA">
      <View style={styles.head}>
        <Text variant="strong" style={styles.title}>
          Proforma Invoice
        </Text>
        {state && badges[state] && <Badge {...badges[state]} />}
        {state === 'open' && !isOwn && <Badge tone="accent" label="PAY" />}
      </View>
      <Text variant="note">
        {message.text || 'Please review this Proforma Invoice and pay through Cofra.'}
      </Text>
      <Facts
        tight
        facts={[
          ...(garment ? [{ label: 'Garment', value: garment }] : []),
          { label: 'Proforma', value: firstText(invoiceIn(message), 'proformaNo', 'piNo') || '-' },
          { label: 'Cofra Ref', value: reference || '-' },
          { label: 'Total', value: totalOf(message, invoice) },
        ]}
      />
      {state === 'waiting' && (
        <Text variant="note" color="mutedText">
          {isOwn
            ? 'Your client can’t pay this invoice at the moment. Send it again from its order.'
            : 'This invoice isn’t open for payment. Ask the business to send it to you again.'}
        </Text>
      )}
      {!isOwn && reference !== '' && state !== 'waiting' && (
        <Button compact kind="outlined" label="View Invoice" onPress={openInvoice} />
      )}
    </CardBubble>
  );
}

/**
 * The title takes the free width, which pushes a badge to the card's far edge.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
});

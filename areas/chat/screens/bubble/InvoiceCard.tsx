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
import { followInvoice, type InvoiceState } from '../../invoiceStates';
import { useChatScreen } from '../chatContext';
import { CardBubble } from './CardBubble';

const types = ['brovik_proforma_invoice', 'cofra_proforma_card'];

export const isInvoice = ({ type }: ChatMessage): boolean => types.includes(type ?? '');

const badges: Partial<Record<InvoiceState, { label: string }>> = {
  paid: { label: 'PAID' },
  refunded: { label: 'REFUNDED' },
  cancelled: { label: 'CANCELLED' },
};

/** Null until the server has said it. */
function useInvoiceState(reference: string): InvoiceState | null {
  const [state, setState] = useState<InvoiceState | null>(null);
  useEffect(() => (reference ? followInvoice(reference, setState) : undefined), [reference]);
  return state;
}

interface InvoiceCardProps {
  message: ChatMessage;
  isOwn: boolean;
  ownColor: string;
}

/** An invoice from a tailor, which leads to where it is paid. */
export function InvoiceCard({ message, isOwn, ownColor }: InvoiceCardProps) {
  const router = useRouter();
  const { conversationId } = useChatScreen().chat;
  const metadata = fieldsOf(message.metadata);
  const invoice = { ...metadata, ...fieldsOf(metadata.proformaCard) };
  const reference = firstText(invoice, 'cofraReference', 'masterRef');
  const state = useInvoiceState(reference);

  function openInvoice() {
    inbox.leave({
      pendingOpenCofra: true,
      pendingCofraReceivableRef: reference,
      pendingCofraOrigin: { conversationId },
    });
    router.push('/(tabs)/services');
  }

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
          { label: 'Proforma', value: firstText(invoice, 'proformaNo', 'piNo') || '-' },
          { label: 'Cofra Ref', value: reference || '-' },
          { label: 'Total', value: formatAmount(invoice.total ?? invoice.totalAmount) },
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

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center' },
  title: { flex: 1 },
});

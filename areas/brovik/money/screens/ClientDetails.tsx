/*
 * Draws the two pages a client opens for a single record: a proforma invoice and a Cofra payment
 * request. Both find their record in the clientCenter slice by an id kept under a key of the
 * workspace frame, and going back sets that key to null. Amounts are shown as the records hold
 * them, formatted in the record's currency, and nothing is summed here. Paying goes through
 * PaymentLink on the first page and useOpenCofra on the second.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Facts } from '@/ui/records/Facts';
import { Pill } from '@/ui/records/Pill';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { refundFacts } from '../../orders/screens/refundFacts';
import type { BrovikProformaInvoice } from '../../records/money/invoices';
import { formatDayMonthYear } from '../../records/work/orderDates';
import { isMarketPurchase } from '../../requests/terms';
import { frame } from '../../workspace/frame';
import { useOpenRecord } from '../../workspace/screens/useOpenRecord';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { chargesOf, formatMoney } from '../amounts';
import { clientCenter, isPayable } from '../clientCenter';
import { paymentRequestStatus } from '../states';
import { DocumentHead, Named, ProformaStatusPills } from './InvoiceParts';
import { PaymentLink } from './PaymentLink';
import { useOpenCofra } from './useOpenCofra';

/**
 * Turns the charges into label and value pairs for Facts. They take the invoice's currency on the
 * request page too, where the sums further down use the request's own.
 */
const chargeFacts = (invoice: BrovikProformaInvoice) =>
  chargesOf(invoice).map(({ label, amount }) => ({
    label,
    value: formatMoney(amount, invoice.currency),
  }));

/** An invoice, as its client reads it. */
export function ClientProformaDetail() {
  const workspace = useWorkspace();
  // The key given here must be the one that onBack clears, or closing would leave the page's id in
  // the frame.
  const invoice = useOpenRecord('clientProformaDetail', (shown, id) =>
    clientCenter.of(shown).clientProformas.find((each) => each.id === id),
  );
  // The id can outlive its record in the list, so a missing invoice draws nothing instead of
  // failing on invoice.currency below. The hooks stand above this return because React needs them
  // to run in the same order on every render.
  if (!invoice) return null;
  const { currency } = invoice;
  // An empty name is replaced as well, which ?? would let through to the header as a bare "From".
  const business = invoice.businessName || 'Brovik Manager Business';
  // A date that formats to nothing is dropped with its label. An invoice with a delivery date
  // alone gives one line, Delivery, and no empty Fitting line above it.
  const dates = [
    { label: 'Fitting', day: formatDayMonthYear(invoice.fittingDate) },
    { label: 'Delivery', day: formatDayMonthYear(invoice.deliveryDate) },
  ].filter(({ day }) => day);
  return (
    <Screen
      aboveTabs
      style={styles.page}
      header={
        <ScreenHeader
          title="Proforma Invoice"
          note={`From ${business}`}
          onBack={() => frame.change(workspace, { clientProformaDetail: null })}
        />
      }
      footer={
        <View style={styles.footer}>
          <PaymentLink invoice={invoice} />
        </View>
      }
    >
      <DocumentHead
        icon="document-text-outline"
        number={invoice.piNo}
        note={`Order: ${invoice.orderSerialNo || '—'}`}
      />
      <ProformaStatusPills invoice={invoice} />
      <Card style={styles.card}>
        <Named label="Job" name={invoice.garmentType || 'Garment'} note={invoice.description} />
        {dates.map(({ label, day }) => (
          <Text key={label} variant="note" color="softText">{`${label}: ${day}`}</Text>
        ))}
      </Card>
      <Card>
        <Facts
          facts={chargeFacts(invoice)}
          total={{ label: 'Amount Due', value: formatMoney(invoice.totalAmount, currency) }}
        />
      </Card>
      <Card>
        <Facts
          facts={[
            { label: 'Deposit Paid', value: formatMoney(invoice.paidAmount, currency) },
            ...refundFacts(invoice, (amount) => formatMoney(amount, currency)),
          ]}
          total={{ label: 'Balance', value: formatMoney(invoice.balance, currency) }}
        />
      </Card>
    </Screen>
  );
}

/** What the client is asked to pay for one invoice. */
export function ClientCofraRequestDetail() {
  const workspace = useWorkspace();
  const openCofra = useOpenCofra();
  const request = useOpenRecord('clientCofraRequestDetail', (shown, id) =>
    clientCenter.of(shown).clientCofraRequests.find((each) => each.id === id),
  );
  // The proforma behind the request supplies the charge lines and the button's wording. The blank
  // check stops a request without a piId from pairing with a proforma whose id is blank too. While
  // request is undefined no string id equals its piId, so invoice stays undefined.
  const invoice = useSlice(clientCenter, ({ clientProformas }) =>
    clientProformas.find(({ id }) => id !== '' && id === request?.piId),
  );
  if (!request) return null;
  const { currency } = request;
  // Undefined while the proforma isn't found, so the button then reads "Pay / Open Cofra". A
  // market purchase changes the wording alone: openCofra gets the same request either way.
  const isPurchase = invoice && isMarketPurchase(invoice);
  // A missing proforma costs the page just its charge lines, which give way to a red note. Status,
  // totals and the pay button's presence depend on the request itself. Once isPayable says no, the
  // whole footer goes.
  return (
    <Screen
      aboveTabs
      style={styles.page}
      header={
        <ScreenHeader
          title="Cofra Request"
          note={request.businessName || 'Brovik Manager Business'}
          onBack={() => frame.change(workspace, { clientCofraRequestDetail: null })}
        />
      }
      footer={
        isPayable(request) && (
          <View style={styles.footer}>
            <Button
              label={isPurchase ? 'Pay in Full / Open Cofra' : 'Pay / Open Cofra'}
              onPress={() => openCofra(request)}
            />
          </View>
        )
      }
    >
      <View style={styles.card}>
        <SectionLabel>COFRA PAYMENT REQUEST</SectionLabel>
        <Text variant="heading">
          {request.cofraReference || request.masterRef || 'Cofra reference unavailable'}
        </Text>
        <Text variant="note" color="mutedText">{`PI: ${request.piNo || '—'}`}</Text>
        <View style={styles.state}>
          <Pill {...paymentRequestStatus(request)} />
        </View>
      </View>
      <Card>
        <SectionLabel>Linked PI Charges</SectionLabel>
        {invoice ? (
          <Facts facts={chargeFacts(invoice)} />
        ) : (
          <Text color="dangerText">Linked PI summary unavailable</Text>
        )}
      </Card>
      <Card>
        <Facts
          facts={[
            { label: 'Total Amount', value: formatMoney(request.totalAmount, currency) },
            { label: 'Paid Amount', value: formatMoney(request.paidAmount, currency) },
            ...refundFacts(request, (amount) => formatMoney(amount, currency)),
          ]}
          total={{ label: 'Balance', value: formatMoney(request.balance, currency) }}
        />
      </Card>
    </Screen>
  );
}

const styles = StyleSheet.create({
  page: { paddingTop: spacing.small },
  footer: {
    gap: spacing.small,
    paddingHorizontal: spacing.gutter,
    paddingVertical: spacing.snug,
  },
  card: { gap: spacing.small },
  state: { flexDirection: 'row' },
});

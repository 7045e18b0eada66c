/*
 * Lists pickup and delivery requests with their totals, and plans a new one for an order that is
 * ready to leave. It joins two slices: a request carries its mode, schedule, fee and own status,
 * while whether it was delivered is read from the order it points to. The form adds requests
 * through createDeliveryRequest; a card either moves its request along with updateDeliveryStatus
 * or confirms the order with confirmDelivered. The screen keeps no copy of a request and renders
 * anew when a slice changes.
 */
import { StyleSheet, View } from 'react-native';

import { counted, inWords } from '@/base/inWords';
import { groupNumber } from '@/base/phoneCountries';
import { useBack } from '@/navigation/useBack';
import { useDraft } from '@/store/useDraft';
import { Badge } from '@/ui/Badge';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { CardTitle } from '@/ui/CardTitle';
import { EmptyState } from '@/ui/EmptyState';
import { ChipChoices } from '@/ui/forms/Choices';
import { MoneyField } from '@/ui/forms/MoneyField';
import { RecordHeader } from '@/ui/records/RecordHeader';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { isReadyToLeave, numberAndClient } from '../../orders/orderFacts';
import { orders } from '../../orders/orders';
import { confirmDelivered } from '../../orders/statuses';
import { formatAmount } from '../../records/money/formatAmount';
import { sumOf } from '../../records/money/sumOf';
import { businessForm } from '../../workspace/business/business';
import { Figures } from '../../workspace/screens/Figures';
import { useSlice, useWorkspace } from '../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../workspace/screens/WorkspacePage';
import {
  type BrovikDeliveryRequest,
  createDeliveryRequest,
  deliveries,
  emptyDelivery,
  feeIn,
  plansFor,
  updateDeliveryStatus,
} from '../deliveries';

/** Plans how finished orders reach their clients. */
export function DeliveryBridgeScreen() {
  const workspace = useWorkspace();
  const jobs = useSlice(orders, (now) => now.orders);
  // All figures and cards below work from what plansFor makes of the stored requests and the
  // current orders, not from the raw slice, so the totals and the cards agree.
  const requests = plansFor(
    useSlice(deliveries, (now) => now.deliveryRequests),
    jobs,
  );
  // The order decides, not the status of the request, so an order marked delivered elsewhere shows
  // as confirmed here too. If the order is no longer in the list, find gives undefined and the
  // request counts as not delivered.
  const isDelivered = ({ orderId }: BrovikDeliveryRequest) =>
    jobs.find(({ id }) => id === orderId)?.status === 'delivered';
  // Pending is whatever remains: five requests with two delivered orders give 2 confirmed and 3
  // pending, whatever status those three carry.
  const confirmed = requests.filter(isDelivered).length;
  // This page is a state of the business form and not a route of its own, so leaving means setting
  // settingsPage back to the menu. The arrow in the header and useBack share this function and end
  // up in the same place.
  const close = () => businessForm.change(workspace, { settingsPage: 'menu' });
  useBack(close);
  return (
    <View style={styles.fill}>
      <RecordHeader
        title="Delivery Bridge"
        state={counted(requests.length, 'Request')}
        onBack={close}
      />
      <WorkspacePage>
        <Text variant="note" color="mutedText">
          Pickup scheduling + Orvanta DeliveryModule request bridge. Kept on this phone.
        </Text>
        <Figures
          figures={[
            { label: 'Pickup', value: requests.filter(({ mode }) => mode === 'pickup').length },
            { label: 'Delivery', value: requests.filter(({ mode }) => mode === 'delivery').length },
            { label: 'Pending', value: requests.length - confirmed },
            { label: 'Confirmed', value: confirmed },
            {
              label: 'Cofra Fee',
              value: formatAmount(sumOf(requests, ({ fee = 0 }) => fee)),
            },
            {
              label: 'Ready Orders',
              value: jobs.filter(isReadyToLeave).length,
            },
          ]}
        />
        <Card style={styles.rule}>
          <CardTitle>Orvanta Delivery Architecture</CardTitle>
          <Text variant="note" color="softText">
            Brovik Manager does not duplicate logistics. It schedules pickup or creates a request
            for Orvanta DeliveryModule, then mirrors delivery status back here.
          </Text>
          <Text variant="note" color="warning">
            No delivery service takes requests yet. Until then, send the parcel and collect the fee
            yourself, and set the status here.
          </Text>
        </Card>
        <RequestForm />
        {!requests.length && (
          <EmptyState
            icon="bicycle-outline"
            title="No delivery request yet"
            note="Ready orders can be scheduled for customer pickup or sent to the Orvanta DeliveryModule."
          />
        )}
        {requests.map((request) => (
          <RequestCard key={request.id} request={request} isDelivered={isDelivered(request)} />
        ))}
      </WorkspacePage>
    </View>
  );
}

/**
 * The form for a new request. What is typed lives in a draft until a request is made. Switching
 * between pickup and delivery hides or shows the address and fee but does not clear them.
 */
function RequestForm() {
  const workspace = useWorkspace();
  const jobs = useSlice(orders, (now) => now.orders);
  // At most twelve orders are offered as chips. Later ones move up as those before them leave the
  // list.
  const ready = jobs.filter(isReadyToLeave).slice(0, 12);
  // An empty orderId means that the person has not chosen yet, which the next line turns into the
  // first ready order.
  const [form, setForm] = useDraft('delivery-request', { ...emptyDelivery, orderId: '' });
  // There are three cases. An empty orderId falls back to the first ready order, a real id picks
  // that order, and 'none' matches nothing and leaves order undefined. An id that has dropped out
  // of the ready list also gives undefined, so the form does not silently switch to another
  // client's order.
  const order = ready.find(({ id }) => id === (form.orderId || ready[0]?.id));
  const isPickup = form.mode === 'pickup';
  // This return has to stay below the hooks, since the list can become empty or filled between
  // renders and the number of hooks may not change with it.
  if (!ready.length) {
    return (
      <Text variant="note" color="softText">
        No ready order yet. Mark a job Ready from Production Queue first.
      </Text>
    );
  }
  // Runs from the button, which is disabled while no order is chosen or feeIn returns null for the
  // form, so a fee that gives null never gets this far.
  const create = () => {
    // Also narrows the type, as createDeliveryRequest below is given an order and not undefined.
    if (!order) return;
    createDeliveryRequest(workspace, order, form);
    // The next order is chosen by the person: a second press is for this one.
    setForm({ ...emptyDelivery, orderId: 'none' });
  };
  return (
    <Card style={styles.card}>
      <CardTitle>Schedule Pickup / Request Delivery</CardTitle>
      <ChipChoices
        caption="Order"
        choices={ready.map((each) => ({ value: each.id, label: numberAndClient(each) }))}
        chosen={order?.id ?? ''}
        onChoose={(orderId) => setForm({ ...form, orderId })}
      />
      <Segments
        segments={[
          { value: 'pickup', label: 'Customer Pickup' },
          { value: 'delivery', label: 'Use DeliveryModule' },
        ]}
        selected={form.mode}
        onSelect={(mode) => setForm({ ...form, mode })}
      />
      <TextField
        label="Pickup / delivery date"
        placeholder="e.g. 2026-06-02 3pm"
        value={form.scheduledDate}
        onChangeText={(scheduledDate) => setForm({ ...form, scheduledDate })}
      />
      {!isPickup && (
        <>
          <TextField
            multiline
            label="Delivery address"
            value={form.address}
            onChangeText={(address) => setForm({ ...form, address })}
          />
          <MoneyField
            label="Delivery fee for Cofra"
            value={form.fee}
            onChangeText={(fee) => setForm({ ...form, fee })}
          />
        </>
      )}
      <TextField
        label="Delivery / pickup note"
        value={form.note}
        onChangeText={(note) => setForm({ ...form, note })}
      />
      <Button
        label={isPickup ? 'Schedule Pickup' : 'Create DeliveryModule Request'}
        disabled={!order || feeIn(form) === null}
        onPress={create}
      />
    </Card>
  );
}

interface RequestCardProps {
  request: BrovikDeliveryRequest;
  /**
   * Worked out by the screen from the orders and passed in, so the card does not have to search
   * them again.
   */
  isDelivered: boolean;
}

/**
 * One request with its facts and the two steps still open to it. Both buttons go once the order is
 * delivered, which leaves the card as a plain record.
 */
function RequestCard({ request, isDelivered }: RequestCardProps) {
  const workspace = useWorkspace();
  const { orderNo, mode, clientName, clientPhone, scheduledDate, address, note } = request;
  const isPickup = mode === 'pickup';
  // The one intermediate status a request can be moved to from its card, depending on the mode. It
  // is both what the first button sets and what disables it, so the same status is not set twice.
  const next = isPickup ? 'ready_for_pickup' : 'out_for_delivery';
  // A delivered order overrides the request's own status in the text. A request left at
  // 'out_for_delivery' therefore reads as delivered once its order is.
  const status = isDelivered ? 'delivered confirmed' : inWords(request.status);
  // Missing details turn into an empty text, undefined or false, which filter(Boolean) removes so
  // that no blank lines appear. A request with just a client and a fee of 0 gives a single line;
  // the client line is always there, with a dash for a missing name.
  const facts = [
    `Client: ${clientName || '-'}`,
    clientPhone && `Phone: ${groupNumber(clientPhone)}`,
    scheduledDate && `Schedule: ${scheduledDate}`,
    address && `Address: ${address}`,
    note && `Note: ${note}`,
    request.fee > 0 && `Cofra delivery fee: ${formatAmount(request.fee)} · awaiting delivery fee`,
  ].filter(Boolean);
  return (
    <Card style={styles.card}>
      <View style={styles.head}>
        <View style={styles.fill}>
          <Text variant="strong">{orderNo}</Text>
          <Text variant="note" color="mutedText">
            {isPickup ? 'Customer Pickup' : 'DeliveryModule Request'} · {status}
          </Text>
        </View>
        <Badge label={isPickup ? 'PICKUP' : 'DELIVERY'} />
      </View>
      <Text variant="note">{facts.join('\n')}</Text>
      {!isDelivered && (
        <ButtonRow>
          <Button
            compact
            kind="quiet"
            label={isPickup ? 'Ready For Pickup' : 'Out For Delivery'}
            disabled={request.status === next}
            onPress={() => updateDeliveryStatus(workspace, request, next)}
          />
          <Button
            compact
            kind="quiet"
            label="Confirm Delivered"
            onPress={() => void confirmDelivered(workspace, request.orderId)}
          />
        </ButtonRow>
      )}
    </Card>
  );
}

/**
 * In the outer view, fill gives the page the full height of the screen. In the head of a card the
 * same style takes the free width, which pushes the badge to the far edge.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  card: { gap: spacing.snug },
  rule: { gap: spacing.tiny },
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
});

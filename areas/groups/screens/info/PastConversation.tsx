/*
 * Shows how things stand with the messages from before someone joined: the person's own access,
 * transfers on their way to them, transfers this device is asked to supply, and requests waiting
 * for a decision. The lists come from the group's store, and the buttons pass the work to
 * requestPastConversation, provideHistory and decideHistoryRequest. Progress comes from the
 * group's tasks: 'history' for asking, `transferring` for supplying and the request's id for
 * deciding. Receiving has no button here and is just reported.
 */
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { SectionLabel } from '@/ui/SectionLabel';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { type Colors, radii, spacing, useColors } from '@/ui/theme';
import { provideHistory, transferring } from '../../handover/handOver';
import { decideHistoryRequest, requestPastConversation } from '../../handover/historyRequests';
import type { GroupHistoryRequest, HistoryTransfer, SourceHistoryTransfer } from '../../records';
import { useGroup, useOpenGroup } from './groupContext';
import { Heading } from './Heading';
import { PersonEntry } from './PersonEntry';

/** What a newcomer may read of the time before, and how it gets to the phone. */
export function PastConversation() {
  // Of the transfers in either direction the first three are shown, in the order the store holds
  // them, while requests are listed in full. An empty list drops its label too.
  const toMe = useGroup((state) => state.myHistoryTransfers);
  const toOthers = useGroup((state) => state.sourceHistoryTransfers);
  const requests = useGroup((state) => state.groupHistoryRequests);
  return (
    <Card style={styles.card}>
      <Heading title="Past Conversation" />
      <OwnHistory />
      {toMe.length > 0 && <SectionLabel>Approved history transfer</SectionLabel>}
      {toMe.slice(0, 3).map((one) => (
        <IncomingTransfer key={one.session_id} transfer={one} />
      ))}
      {toOthers.length > 0 && (
        <Heading
          title="History needed from participant devices"
          note="Provide only history that this device legitimately holds inside the approved range."
        />
      )}
      {toOthers.slice(0, 3).map((one) => (
        <OutgoingTransfer key={one.session_id} transfer={one} />
      ))}
      {requests.length > 0 && <SectionLabel>History requests</SectionLabel>}
      {requests.map((request) => (
        <Request key={request.request_id} request={request} />
      ))}
    </Card>
  );
}

interface BoxProps {
  title: string;
  color: keyof Colors;
  text: string;
}

/**
 * A tinted note for a state in which there is nothing to press. OwnHistory and OwnRequest use it
 * in place of a button.
 */
function Box({ title, color, text }: BoxProps) {
  const colors = useColors();
  return (
    <View style={[styles.box, { backgroundColor: colors.raised }]}>
      <Text variant="overline" color={color}>
        {title}
      </Text>
      <Text variant="note" color="softText">
        {text}
      </Text>
    </View>
  );
}

/**
 * Draws nothing until the membership is loaded. A creator, or a member without a gap, reads that
 * there is nothing earlier to ask for. Others read where their membership starts, if joined_at is
 * known, and get OwnRequest below it.
 */
function OwnHistory() {
  const membership = useGroup((state) => state.membershipState);
  if (!membership) return null;
  // The gap is compared with false and not just negated: if has_history_gap is missing, it is not
  // known that the history is complete, and the member gets the part about requests instead of the
  // claim of a full timeline.
  if (membership.is_creator || membership.has_history_gap === false) {
    const text = membership.is_creator
      ? 'As the Group creator, your history begins at Group creation. There is no earlier Group history for you to request.'
      : 'Your membership begins at the earliest available Group boundary. There is no earlier Group history to request.';
    return <Box title="FULL LEGITIMATE TIMELINE" color="success" text={text} />;
  }
  return (
    <>
      <Text variant="note" color="mutedText">
        New members see messages from the moment their membership becomes active. Earlier
        conversation requires explicit approval.
      </Text>
      {membership.joined_at && (
        <Text variant="note" color="softText">
          Your membership boundary: {formatMoment(membership.joined_at)}
        </Text>
      )}
      <OwnRequest
        status={membership.latest_history_request?.status}
        canRequest={membership.can_request_history}
      />
    </>
  );
}

/**
 * The status is looked at first, then canRequest. A pending request shows its box even if
 * canRequest is true, so no second one can be sent from here. An approved one shows its box only
 * while canRequest is false; otherwise it goes on to the button. With another status, or none,
 * canRequest alone decides between the button and nothing.
 */
function OwnRequest({ status, canRequest }: { status?: string; canRequest: boolean }) {
  const group = useOpenGroup();
  const { isBusy } = useTaskOf(group.tasks, 'history');
  if (status === 'pending') {
    return (
      <Box
        title="REQUEST PENDING"
        color="warning"
        text="No historical access is granted until an Owner/Admin approves the request and authorized history keys are shared."
      />
    );
  }
  // What was granted may not have arrived, or only in part: it can be asked for again.
  if (status === 'approved' && !canRequest) {
    return (
      <Box
        title="HISTORY ACCESS APPROVED"
        color="success"
        text="Orvanta will automatically receive and merge the approved range when an authorized participant device supplies it."
      />
    );
  }
  if (!canRequest) return null;
  return (
    <Button
      compact
      kind="quiet"
      label="REQUEST PAST CONVERSATION"
      busy={isBusy}
      onPress={() => void requestPastConversation(group)}
    />
  );
}

/**
 * Both entries below must share this very array, as IncomingTransfer recognizes it with ===. An
 * equal pair written out in the map would still give the label but lose the explanation under it.
 */
const unavailable: [string, keyof Colors] = ['HISTORY UNAVAILABLE', 'dangerText'];

const transferStates = new Map<string, [label: string, color: keyof Colors]>([
  ['ready', ['READY TO RECEIVE', 'success']],
  ['consumed', ['RECEIVED', 'mutedText']],
  ['expired', unavailable],
  ['unavailable', unavailable],
]);

/**
 * A 'ready' transfer is labelled READY TO RECEIVE and has a spinner, 'consumed' has just its
 * label, and 'expired' and 'unavailable' share a label and an explanation. A status that isn't in
 * the map counts as still waiting for the source device.
 */
function IncomingTransfer({ transfer }: { transfer: HistoryTransfer }) {
  const { status, source_display_name } = transfer;
  const state = transferStates.get(status);
  const [label, color] = state ?? ['WAITING FOR SOURCE DEVICE', 'mutedText'];
  return (
    <View>
      <Text variant="overline" color={color}>
        {label}
      </Text>
      {Boolean(source_display_name) && <Text variant="note">Source: {source_display_name}</Text>}
      {status === 'ready' && (
        <View style={styles.receiving}>
          <Spinner size={16} />
          <Text variant="caption" color="mutedText">
            RECEIVING APPROVED HISTORY…
          </Text>
        </View>
      )}
      {state === unavailable && (
        <Text variant="note" color="mutedText">
          No authorized participant device supplied the approved history before the temporary
          transfer window expired.
        </Text>
      )}
    </View>
  );
}

/**
 * The task name is the same for all outgoing transfers, so while one is being provided, the
 * buttons of the others show as busy too.
 */
function OutgoingTransfer({ transfer }: { transfer: SourceHistoryTransfer }) {
  const group = useOpenGroup();
  const { isBusy } = useTaskOf(group.tasks, transferring);
  // Where formatMoment gives nothing to show, words name the bound: with both ends empty the line
  // reads "Group start → membership start".
  const from = formatMoment(transfer.approved_from_at) || 'Group start';
  const to = formatMoment(transfer.approved_to_at) || 'membership start';
  return (
    <View style={styles.transfer}>
      <Text variant="label">For {transfer.recipient_display_name || 'approved recipient'}</Text>
      <Text variant="caption" color="mutedText">
        {from} → {to}
      </Text>
      <Button
        compact
        kind="quiet"
        label="PROVIDE FROM THIS DEVICE"
        busy={isBusy}
        onPress={() => void provideHistory(group, transfer)}
      />
    </View>
  );
}

/**
 * Any other status takes the danger color, through the fallback in Request.
 */
const requestColors: Record<string, keyof Colors> = { pending: 'warning', approved: 'success' };

/**
 * Shows who asks and for which stretch of time, with the two buttons only while the request is
 * pending. Both decisions run under the request's id, so whichever was pressed, APPROVE shows the
 * progress and DECLINE is disabled.
 */
function Request({ request }: { request: GroupHistoryRequest }) {
  const group = useOpenGroup();
  const from = formatMoment(request.requested_from_at) || 'group start';
  const to = formatMoment(request.requested_to_at) || 'membership start';
  const { isBusy } = useTaskOf(group.tasks, request.request_id);
  // Takes the decision first and returns the press handler, so decide(true) in the markup builds a
  // function during the render and nothing is decided until the button is pressed.
  const decide = (approve: boolean) => () => void decideHistoryRequest(group, request, approve);
  return (
    <View style={styles.transfer}>
      <PersonEntry
        name={request.requester_display_name || 'Orvanta Member'}
        uid={request.requester_user_id}
        avatar={request.requester_photo_url}
        status={request.status}
        statusColor={requestColors[request.status] ?? 'dangerText'}
        note={`Requested ${from} → ${to}`}
      />
      {request.status === 'pending' && (
        <ButtonRow>
          <Button compact kind="danger" label="DECLINE" disabled={isBusy} onPress={decide(false)} />
          <Button compact label="APPROVE" busy={isBusy} onPress={decide(true)} />
        </ButtonRow>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { gap: spacing.snug },
  box: { gap: spacing.tiny, padding: spacing.snug, borderRadius: radii.medium },
  transfer: { gap: spacing.small },
  receiving: { flexDirection: 'row', alignItems: 'center', gap: spacing.small },
});

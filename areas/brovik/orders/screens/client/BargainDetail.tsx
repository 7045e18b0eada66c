/*
 * Shows one request to a tailor as a timeline: the request itself, a step for each round, and a
 * last step with the current resolution. The resolution decides the colour, the closing sentence,
 * and whether the terms card for an answer is there. Once an order with this request's id is among
 * the client's orders, a button leads on to it. Leaving the page means clearing or changing the
 * selection in the clientOrders slice, from which ClientOrdersScreen picks what to show.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatMoment } from '@/base/dates';
import { inTitle } from '@/base/inWords';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { translucent } from '@/ui/colors';
import { Icon, type IconName } from '@/ui/Icon';
import { Facts } from '@/ui/records/Facts';
import { Pill } from '@/ui/records/Pill';
import { Text } from '@/ui/Text';
import { Touchable } from '@/ui/Touchable';
import { type Colors, spacing, useColors } from '@/ui/theme';
import { MessageButton } from '../../../clients/screens/MessageButton';
import { formatAmount } from '../../../records/money/formatAmount';
import type { BrovikJobRequest } from '../../../records/work/jobRequests';
import type { BrovikOrder } from '../../../records/work/orders';
import { JobTermsCard } from '../../../requests/screens/JobTermsCard';
import { isFixedPrice } from '../../../requests/terms';
import { useSlice, useWorkspace } from '../../../workspace/screens/useWorkspace';
import { WorkspacePage } from '../../../workspace/screens/WorkspacePage';
import {
  type BargainRound,
  bargainResolution,
  clientOrders,
  listBargainRounds,
  requestIdOf,
  tailorOf,
} from '../../clientOrders';
import { BackLink } from './BackLink';
import { colorOfResolution, garmentNameOf, RequestPicture } from './RequestPicture';
import { useOpenPurchase } from './useOpenPurchase';

/**
 * The keys have to match what bargainResolution can return, as endingOf looks the sentence up by
 * it.
 */
const endings = {
  Accepted: 'The resolved bargain is linked to the accepted tailoring order.',
  Declined: 'This bargain closed without an accepted order.',
  'In Bargain': 'Bargaining is still active for this requested job.',
};

/**
 * Picks the closing sentence in order of weight. A settled outcome comes first, then a sold-out
 * garment, then a fixed price, and last the general words for an open bargain. A fixed-price
 * request that is sold out is therefore told about the garment, not about a coming answer.
 */
function endingOf(request: BrovikJobRequest): string {
  const resolution = bargainResolution(request);
  if (resolution !== 'In Bargain') return endings[resolution];
  if (request.marketSoldOut)
    return 'This garment is sold out. You hear of it if there is one again.';
  // At a fixed price there is nothing to bargain over, so the wording speaks of a request to buy.
  return isFixedPrice(request)
    ? 'The T/B answers your request to buy at the stated price.'
    : endings[resolution];
}

/** How a request has gone so far, and the terms that wait for an answer. */
export function BargainDetail({ request }: { request: BrovikJobRequest }) {
  const workspace = useWorkspace();
  const resolution = bargainResolution(request);
  const color = colorOfResolution[resolution];
  return (
    <WorkspacePage>
      <BackLink
        label="Bargain History"
        onPress={() => clientOrders.change(workspace, { selectedBargainId: '' })}
      />
      <Card style={styles.head}>
        <RequestPicture request={request} size={72} />
        <View style={styles.words}>
          <Text variant="strong">{garmentNameOf(request)}</Text>
          <Text variant="note" color="mutedText">
            {tailorOf(request)}
          </Text>
          <Text variant="caption" color="mutedText">
            {request.jobRef ?? request.id}
          </Text>
          <View style={styles.state}>
            <Pill label={resolution} color={color} />
          </View>
        </View>
      </Card>
      <MessageButton partner={{ uid: request.receiverUid, name: tailorOf(request) }} />
      <Text variant="heading">Bargain Timeline</Text>
      <View>
        <Step mark="1" title="Client Request" note={`Request submitted to ${tailorOf(request)}.`} />
        {listBargainRounds(request).map((round) => (
          <Round key={round.version} round={round} />
        ))}
        <Step
          isLast
          icon={resolution === 'Accepted' ? 'checkmark' : 'flag-outline'}
          color={color}
          title={`Current Resolution · ${resolution}`}
          note={endingOf(request)}
        />
      </View>
      {resolution === 'In Bargain' && <JobTermsCard request={request} />}
      <OrderLink requestId={request.id} />
    </WorkspacePage>
  );
}

/** Leads to what came of the bargain, as soon as it is there. */
function OrderLink({ requestId }: { requestId: string }) {
  // The order may arrive while this page is open. The slice is watched, so the button appears then
  // without a reload.
  const order = useSlice(clientOrders, (now) =>
    now.clientOrders.find((each) => requestIdOf(each) === requestId),
  );
  return order ? <OpenOrder order={order} /> : null;
}

/**
 * Kept apart from OrderLink because useOpenPurchase needs an order, and a hook may not be called
 * on a condition.
 */
function OpenOrder({ order }: { order: BrovikOrder }) {
  const workspace = useWorkspace();
  const openPurchase = useOpenPurchase(order);
  // All three fields change together. The bargain has to be cleared, since ClientOrdersScreen
  // shows a chosen bargain before any order, and the view has to be 'accepted' for the order to
  // show at all.
  const openOrder = () =>
    clientOrders.change(workspace, {
      myOrdersView: 'accepted',
      selectedBargainId: '',
      selectedOrderId: order.id,
    });
  return (
    <Button
      label={openPurchase ? 'Open in Market' : 'Open Order'}
      onPress={openPurchase ?? openOrder}
    />
  );
}

interface StepProps {
  /**
   * Text in the disc, drawn when there is no icon.
   */
  mark?: string;
  icon?: IconName;
  color?: keyof Colors;
  title: string;
  note: string;
  /**
   * Stands to the right of the title and note.
   */
  trailing?: ReactNode;
  /**
   * Leaves out the line that leads down to the next step.
   */
  isLast?: boolean;
  children?: ReactNode;
}

/**
 * One entry of the timeline, with a disc and a connecting line on the left and the words on the
 * right. An icon wins over a mark and gets a disc tinted in its colour, while a mark stands on a
 * neutral one.
 */
function Step({ mark, icon, color = 'softText', title, note, ...others }: StepProps) {
  const { trailing, isLast = false, children } = others;
  const colors = useColors();
  const fill = icon ? translucent(colors[color], 0.16) : colors.raised;
  return (
    <View style={styles.step}>
      <View style={styles.rail}>
        <View style={[styles.disc, { backgroundColor: fill }]}>
          {icon ? (
            <Icon name={icon} size={14} color={color} />
          ) : (
            <Text variant="caption" color={color} maxFontSizeMultiplier={1.2}>
              {mark}
            </Text>
          )}
        </View>
        {!isLast && <View style={[styles.line, { backgroundColor: colors.outline }]} />}
      </View>
      <View style={styles.content}>
        <View style={styles.head}>
          <View style={styles.words}>
            <Text variant="label">{title}</Text>
            <Text variant="note" color="mutedText">
              {note}
            </Text>
          </View>
          {trailing}
        </View>
        {children}
      </View>
    </View>
  );
}

/**
 * A round that opens and closes on a tap. Each one keeps its own state, so several can be open at
 * once, and all start closed.
 */
function Round({ round }: { round: BargainRound }) {
  const [isOpen, setOpen] = useState(false);
  // Closed, a round shows its total if that is above 0. Open, it lists all three amounts, even
  // those of 0. A creation time of 0 counts as unknown, and its line is left out.
  const { version, totalAmount, labourAmount, fabricCost } = round;
  return (
    <Touchable aria-expanded={isOpen} onPress={() => setOpen(!isOpen)}>
      <Step
        mark={String(version)}
        title={`Round ${version} · ${round.isClients ? 'Client' : 'Tailor'}`}
        note={inTitle(round.negotiationStatus || 'proposal')}
        trailing={
          <>
            {totalAmount > 0 && <Text variant="label">{formatAmount(totalAmount)}</Text>}
            <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color="mutedText" />
          </>
        }
      >
        {isOpen && (
          <>
            <Facts
              tight
              facts={[
                { label: 'Tailor Fee', value: formatAmount(labourAmount) },
                { label: 'Fabric Fee', value: formatAmount(fabricCost) },
                { label: 'Total', value: formatAmount(totalAmount) },
              ]}
            />
            {round.createdAt > 0 && (
              <Text variant="caption" color="mutedText">
                {formatMoment(round.createdAt)}
              </Text>
            )}
            {round.legacyLatestOnly && (
              <Text variant="caption" color="mutedText">
                This older bargain predates per-round history storage, so only its latest saved
                round can be recovered.
              </Text>
            )}
          </>
        )}
      </Step>
    </Touchable>
  );
}

/**
 * The line between two discs grows with the content beside it, so an opened round stays joined to
 * the next step. Its least height is 12.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: spacing.snug },
  words: { flex: 1, gap: 2 },
  state: { alignSelf: 'flex-start', marginTop: spacing.tiny },
  step: { flexDirection: 'row', gap: spacing.snug },
  rail: { alignItems: 'center', gap: spacing.tiny },
  disc: { alignItems: 'center', justifyContent: 'center', width: 26, height: 26, borderRadius: 13 },
  line: { flex: 1, width: 1, minHeight: 12, marginBottom: spacing.tiny },
  content: { flex: 1, gap: spacing.tiny, paddingBottom: spacing.snug },
});

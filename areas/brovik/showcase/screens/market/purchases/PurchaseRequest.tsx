/*
 * Takes a buyer's request for a listed garment: how to receive it, where to, and at what price.
 * The choices are kept in the `purchaseChoices` slice, which the form writes and `FixedPrice`
 * reads. Sending passes just the workspace and the listing to `submitPurchaseInterest`. A fixed
 * price is broken down before the request goes out, while other listings start a bargain. An
 * earlier bargain for the same garment is offered first.
 */
import { StyleSheet } from 'react-native';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { TermsTotal } from '@/ui/forms/Terms';
import { Facts } from '@/ui/records/Facts';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { spacing } from '@/ui/theme';
import { computeMarketCharges } from '../../../../policies/charges';
import { policies } from '../../../../policies/policies';
import { formatAmount } from '../../../../records/money/formatAmount';
import type { BrovikMarketListing } from '../../../../records/showcase/market';
import { jobRequests } from '../../../../requests/jobRequests';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { isFixedPrice } from '../../../listings/listing';
import { openBargain, openBargainsIn } from '../../../purchases/agreements';
import {
  purchaseChoices,
  purchaseTasks,
  submitPurchaseInterest,
} from '../../../purchases/purchaseRequest';

/** How a buyer asks for a garment. */
export function PurchaseRequest({ listing }: { listing: BrovikMarketListing }) {
  const workspace = useWorkspace();
  // Kept in a slice and not in component state, so the price card below can follow the delivery
  // method without props. Switching to Pickup hides the address field but doesn't clear the text,
  // so it is there again when the buyer switches back.
  const { deliveryMethod, deliveryAddress } = useSlice(purchaseChoices, (now) => now);
  // The task is looked up by workspace and not by listing, so the button shows as busy while a
  // request is being sent, even if this component was mounted after it began.
  const { isBusy } = useTaskOf(purchaseTasks(workspace));
  return (
    <>
      <OpenBargain listingId={listing.id} />
      <Text variant="heading">How do you want to receive it?</Text>
      <Segments
        segments={[
          { value: 'pickup', label: 'Pickup' },
          { value: 'delivery', label: 'Delivery' },
        ]}
        selected={deliveryMethod}
        onSelect={(chosen) => purchaseChoices.change(workspace, { deliveryMethod: chosen })}
      />
      {deliveryMethod === 'delivery' && (
        <TextField
          hidesLabel
          multiline
          label="Delivery address / directions for the T/B"
          placeholder="Delivery address / directions for the T/B"
          value={deliveryAddress}
          onChangeText={(text) => purchaseChoices.change(workspace, { deliveryAddress: text })}
        />
      )}
      {isFixedPrice(listing) && <FixedPrice listing={listing} />}
      <Text variant="note" color="mutedText">
        Delivery terms and governed charges are concluded before payment. Fixed-price listings do
        not permit garment-price bargaining. Final payment is in full through Cofra.
      </Text>
      <Button
        label={
          isFixedPrice(listing)
            ? 'Request Purchase at Fixed Price'
            : 'Start Bargain / Indicate Interest'
        }
        busy={isBusy}
        busyLabel="Sending…"
        onPress={() => void submitPurchaseInterest(workspace, listing)}
      />
    </>
  );
}

/** What the garment comes to. Nobody bargains for it, so the buyer agrees to this with the request. */
function FixedPrice({ listing }: { listing: BrovikMarketListing }) {
  // The whole slice is taken because `computeMarketCharges` wants the full rules, not just the
  // market policy.
  const rules = useSlice(policies, (now) => now);
  // Changes the label and the note, not the sum: the delivery fee isn't known yet and so isn't
  // part of the calculation.
  const isDelivered = useSlice(purchaseChoices, (now) => now.deliveryMethod === 'delivery');
  // The charges rest on this policy, so no breakdown is shown until it is configured. The rest of
  // the form stays as it is.
  if (!rules.marketPolicy.configured) return null;
  // The asking price goes in as the garment amount, and the lines and the total come out of one
  // calculation. For pickup the total is labelled "You pay"; for delivery the same figure is
  // labelled "Before delivery".
  const charges = computeMarketCharges(rules, { garmentAmount: listing.askingPrice });
  const facts = [
    { label: 'Garment', value: formatAmount(charges.garmentAmount) },
    { label: 'Tax', value: formatAmount(charges.vatAmount) },
    { label: 'Vantic', value: formatAmount(charges.vanticAmount) },
  ];
  return (
    <Card style={styles.asked}>
      <Facts tight facts={facts} />
      <TermsTotal
        label={isDelivered ? 'Before delivery' : 'You pay'}
        value={formatAmount(charges.total)}
      />
      {isDelivered && (
        <Text variant="note" color="softText">
          The T/B’s delivery fee and its charge come on top. You see them on the invoice, before you
          pay.
        </Text>
      )}
    </Card>
  );
}

/** The buyer has asked for it before, and goes on in My Orders. */
function OpenBargain({ listingId }: { listingId: string }) {
  const workspace = useWorkspace();
  // Matches on the listing's id among the bargains that are still open, so a request that
  // `openBargainsIn` leaves out doesn't bring up this card. If several match, the first one is
  // opened.
  const asked = useSlice(jobRequests, (now) =>
    openBargainsIn(now.sentRequests).find((request) => request.marketListingId === listingId),
  );
  // Nothing is blocked when an earlier request is found. The card stands above the form, and the
  // form can still be sent.
  if (!asked) return null;
  return (
    <Card style={styles.asked}>
      <Text>You have asked for this garment already.</Text>
      <Button
        compact
        kind="quiet"
        label="Open Bargain"
        onPress={() => openBargain(workspace, asked.id)}
      />
    </Card>
  );
}

const styles = StyleSheet.create({ asked: { gap: spacing.snug } });

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Segments } from '@/ui/Segments';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import type { BrovikMarketListing } from '../../../../records/showcase/market';
import { useSlice, useWorkspace } from '../../../../workspace/screens/useWorkspace';
import { isFixedPrice } from '../../../listings/listing';
import {
  purchaseChoices,
  purchaseTasks,
  submitPurchaseInterest,
} from '../../../purchases/purchaseRequest';

/** How a buyer asks for a garment. */
export function PurchaseRequest({ listing }: { listing: BrovikMarketListing }) {
  const workspace = useWorkspace();
  const { deliveryMethod, deliveryAddress } = useSlice(purchaseChoices, (now) => now);
  const { isBusy } = useTaskOf(purchaseTasks(workspace));
  return (
    <>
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

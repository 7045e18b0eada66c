/*
 * Sums up the form for a last look before publishing. It only reads: the stored values are turned
 * into labels and texts for display, and nothing is written back. Saving belongs to
 * MarketListingForm, which shows its button beneath this step.
 */
import { Card } from '@/ui/Card';
import { Facts } from '@/ui/records/Facts';
import { Text } from '@/ui/Text';
import { formatAmount } from '../../../../records/money/formatAmount';
import { amountOf } from '../../../../requests/terms';
import { Section } from '../../../../workspace/screens/Section';
import { conditions } from '../../../listings/choices';
import { useListingForm } from './useListingForm';

export function ReviewStep() {
  const form = useListingForm();
  // Whatever is not an image is counted as a video by subtraction: three media with two images
  // read "2 photo(s) · 1 video(s)".
  const photos = form.media.filter(({ type }) => type === 'image').length;
  const isFixed = form.pricingMode === 'fixed';
  // The keys are the labels on the page, and Object.entries keeps their order, so moving a line
  // here moves its row. Gaps get a stand-by text: no preset size reads "Custom", no features a
  // dash, and a condition without a matching choice its raw value. A status other than "paused"
  // reads "Live".
  const facts = {
    Garment: form.garment,
    Size: form.sizePreset || 'Custom',
    Fabric: form.fabric,
    Quantity: form.quantity,
    Condition: conditions.find(({ value }) => value === form.condition)?.label ?? form.condition,
    Features: form.features.join(', ') || '—',
    'Asking Price': formatAmount(amountOf(form.askingPrice)),
    Pricing: isFixed ? 'Fixed · Bargain disabled' : 'Bargainable · Bargain enabled',
    Status: form.listingStatus === 'paused' ? 'Paused' : 'Live',
    Media: `${photos} photo(s) · ${form.media.length - photos} video(s)`,
  };
  // Trimmed first, so that a description of spaces alone does not produce an empty card.
  const description = form.description.trim();
  return (
    <Section title="Review Listing" note="Check the complete Market listing before publishing.">
      <Card>
        <Facts facts={Object.entries(facts).map(([label, value]) => ({ label, value }))} />
      </Card>
      {description !== '' && (
        <Card>
          <Text variant="overline" color="mutedText">
            DESCRIPTION
          </Text>
          <Text color="softText">{description}</Text>
        </Card>
      )}
    </Section>
  );
}

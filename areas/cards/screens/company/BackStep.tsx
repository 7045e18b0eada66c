/*
 * Edits what stands on the back of a company card: services, additional fields and the slogan with
 * its lettering. It keeps no state; values come from `details`, and each change goes up through
 * `onChange`.
 */
import { ChipChoices } from '@/ui/forms/Choices';
import { BcgAdditionalFields } from './BcgAdditionalFields';
import { DetailField, Hint } from './parts';
import type { StepProps } from './steps.types';

const fonts = ['Share', 'Caveat', 'Playfair Display SC', 'Oswald'].map(
  (name) => ({ value: name, label: name }) as const,
);
/**
 * The value stays a number in the details; only the label is text.
 */
const sizes = [16, 20, 24, 28].map((size) => ({ value: size, label: String(size) }));

export function BackStep({ details, onChange }: StepProps) {
  // Spread into both detail inputs, which differ by `name`. The other inputs report an object with
  // a single key, so whoever owns `details` has to merge it.
  const form = { details, onChange };
  return (
    <>
      <Hint>
        List what the company does. Put its slogan at the bottom, with your choice of typography.
      </Hint>
      <DetailField
        {...form}
        multiline
        name="services"
        label="Company services — one per line (maximum six)"
      />
      <BcgAdditionalFields
        mode="back"
        items={details.extraFields}
        onChange={(extraFields) => onChange({ extraFields })}
      />
      <DetailField {...form} name="slogan" label="Company slogan — bottom of back card" />
      <ChipChoices
        caption="Slogan font"
        choices={fonts}
        chosen={details.sloganFont}
        onChoose={(sloganFont) => onChange({ sloganFont })}
      />
      <ChipChoices
        caption="Slogan font size"
        choices={sizes}
        chosen={details.sloganSize}
        onChoose={(sloganSize) => onChange({ sloganSize })}
      />
    </>
  );
}

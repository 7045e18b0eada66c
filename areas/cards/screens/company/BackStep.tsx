import { BcgAdditionalFields } from './BcgAdditionalFields';
import { Choices, DetailField, Hint } from './parts';
import type { StepProps } from './steps.types';

const fonts = ['Share', 'Caveat', 'Playfair Display SC', 'Oswald'].map(
  (name) => [name, name] as const,
);
const sizes = [16, 20, 24, 28].map((size) => [size, String(size)] as const);

export function BackStep({ details, onChange }: StepProps) {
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
      <Choices
        caption="Slogan font"
        options={fonts}
        selected={details.sloganFont}
        onSelect={(sloganFont) => onChange({ sloganFont })}
      />
      <Choices
        caption="Slogan font size"
        options={sizes}
        selected={details.sloganSize}
        onSelect={(sloganSize) => onChange({ sloganSize })}
      />
    </>
  );
}

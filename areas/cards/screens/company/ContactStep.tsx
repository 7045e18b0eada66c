import { Card } from '@/ui/Card';
import { SectionLabel } from '@/ui/SectionLabel';
import { SwitchRow } from '@/ui/SwitchRow';
import { toggled } from '../../company/wizard';
import { BcgAdditionalFields } from './BcgAdditionalFields';
import { DetailField, Hint } from './parts';
import type { StepProps } from './steps.types';

const hideable = ['phone', 'email', 'website'] as const;

export function ContactStep({ details, onChange }: StepProps) {
  const form = { details, onChange };
  return (
    <>
      <Hint>
        The contact details appear on the front of your card, below the name and position.
      </Hint>
      <DetailField {...form} name="phone" label="Phone number" keyboard="phone-pad" />
      <DetailField {...form} name="email" label="Email" keyboard="email-address" />
      <DetailField {...form} name="website" label="Website" keyboard="url" />
      <SectionLabel>Privacy: show or hide contact fields</SectionLabel>
      <Card padded={false}>
        {hideable.map((key, place) => (
          <SwitchRow
            key={key}
            inset
            separator={place > 0}
            title={`Show ${key}`}
            value={!details.hiddenFields.includes(key)}
            onChange={() => onChange({ hiddenFields: toggled(details.hiddenFields, key) })}
          />
        ))}
      </Card>
      <BcgAdditionalFields
        mode="front"
        items={details.extraFields}
        onChange={(extraFields) => onChange({ extraFields })}
      />
    </>
  );
}

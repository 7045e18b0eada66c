import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';

import { pickImage } from '@/platform/media/imageLibrary';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { ChipChoices } from '@/ui/forms/Choices';
import { SwitchRow } from '@/ui/SwitchRow';
import { toggled } from '../../company/wizard';
import { errorText } from '../../studio/studio';
import { ProfileImport } from './ProfileImport';
import { DetailField, Hint } from './parts';
import type { StepProps } from './steps.types';

const placements = [
  { value: 'same-row', label: 'Same row as logo' },
  { value: 'under-logo', label: 'Under logo' },
  { value: 'left', label: 'Left' },
  { value: 'center', label: 'Middle' },
  { value: 'right', label: 'Right' },
] as const;

const identities = [
  { value: 'personal', label: 'Personal' },
  { value: 'professional', label: 'Professional' },
  { value: 'business', label: 'Business' },
] as const;

export function IdentityStep({ details, onChange, logo, onLogo, onMessage }: StepProps) {
  const form = { details, onChange };
  async function pickLogo() {
    try {
      const image = await pickImage();
      if (image) onLogo(image);
    } catch (error) {
      onMessage(errorText(error));
    }
  }
  return (
    <>
      <ProfileImport onChange={onChange} onMessage={onMessage} />
      <Hint>
        Place your logo, company name, personal name and position on the front of the card.
      </Hint>
      <Button
        kind="quiet"
        icon={logo ? 'checkmark-circle' : 'image-outline'}
        label={logo ? 'Change company logo' : 'Choose company logo'}
        onPress={pickLogo}
      />
      {logo && <Image source={logo.uri} contentFit="contain" style={styles.logo} />}
      <DetailField {...form} name="company" label="Company name" />
      <ChipChoices
        caption="Company name placement"
        choices={placements}
        chosen={details.companyPlacement}
        onChoose={(companyPlacement) => onChange({ companyPlacement })}
      />
      <DetailField {...form} name="name" label="Full name and qualifications" />
      <DetailField {...form} name="position" label="Position under name" />
      <DetailField {...form} name="registration" label="Company registration number (RN / RC)" />
      <Card padded={false}>
        <SwitchRow
          inset
          title="Show registration number"
          value={!details.hiddenFields.includes('registration')}
          onChange={() => onChange({ hiddenFields: toggled(details.hiddenFields, 'registration') })}
        />
      </Card>
      <ChipChoices
        caption="Card identity"
        choices={identities}
        chosen={details.identityType}
        onChoose={(identityType) => onChange({ identityType })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  logo: { alignSelf: 'center', width: 120, height: 90 },
});

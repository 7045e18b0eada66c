import { Image } from 'expo-image';
import { StyleSheet } from 'react-native';

import { pickImage } from '@/platform/media/imageLibrary';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { SwitchRow } from '@/ui/SwitchRow';
import { toggled } from '../../company/wizard';
import { errorText } from '../../studio/studio';
import { ProfileImport } from './ProfileImport';
import { Choices, DetailField, Hint } from './parts';
import type { StepProps } from './steps.types';

const placements = [
  ['same-row', 'Same row as logo'],
  ['under-logo', 'Under logo'],
  ['left', 'Left'],
  ['center', 'Middle'],
  ['right', 'Right'],
] as const;

const identities = [
  ['personal', 'Personal'],
  ['professional', 'Professional'],
  ['business', 'Business'],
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
      <Choices
        caption="Company name placement"
        options={placements}
        selected={details.companyPlacement}
        onSelect={(companyPlacement) => onChange({ companyPlacement })}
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
      <Choices
        caption="Card identity"
        options={identities}
        selected={details.identityType}
        onSelect={(identityType) => onChange({ identityType })}
      />
    </>
  );
}

const styles = StyleSheet.create({
  logo: { alignSelf: 'center', width: 120, height: 90 },
});

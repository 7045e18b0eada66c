import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { CountryPicker } from '@/ui/forms/CountryPicker';
import { Icon } from '@/ui/Icon';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { Touchable } from '@/ui/Touchable';
import { radii, sizes, spacing } from '@/ui/theme';
import { online } from '../../session/online';
import { countries } from '../../signIn/countries';
import { enterNumber, handleSend } from '../../signIn/numberSteps';
import type { SignIn } from '../../signIn/signIn';
import { BackLink, StepHeading, useWork } from './stepPieces';

export function PhoneStep({ signIn }: { signIn: SignIn }) {
  const { country, phone, message } = useStore(signIn.store);
  const isBusy = useWork(signIn);
  const isRecovering = useStore(online.store, (state) => state.recoveryMode);
  const [isPicking, setPicking] = useState(false);
  return (
    <>
      <StepHeading
        title="Enter your number"
        line="Enter the phone number registered with your Orvanta account."
      />
      <TextField
        autoFocus
        label="PHONE NUMBER"
        placeholder="812 345 6789"
        keyboardType="phone-pad"
        autoComplete="tel"
        returnKeyType="go"
        value={phone}
        error={message}
        onChangeText={(text) => enterNumber(signIn, text, country)}
        onSubmitEditing={() => handleSend(signIn)}
        left={
          <Touchable
            accessibilityLabel={`Country: ${country.name}, ${country.dial}`}
            onPress={() => setPicking(true)}
            style={styles.country}
          >
            <Text maxFontSizeMultiplier={1.2}>{country.flag}</Text>
            <Text variant="strong" maxFontSizeMultiplier={1.2}>
              {country.dial}
            </Text>
            <Icon name="chevron-down" size={16} color="mutedText" />
          </Touchable>
        }
      />
      <Text variant="note" color="mutedText">
        {`${country.flag} ${country.name} selected · tap flag to change`}
      </Text>
      <Button label="Continue" busy={isBusy('main')} onPress={() => handleSend(signIn)} />
      {isRecovering && <BackLink label="← Not now" onPress={online.leaveRecoveryMode} />}
      <CountryPicker
        visible={isPicking}
        countries={countries}
        placeholder="Search..."
        selected={country}
        onSelect={(selected) => enterNumber(signIn, phone, selected)}
        onClose={() => setPicking(false)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  country: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: sizes.touch,
    marginLeft: -spacing.small,
    paddingHorizontal: spacing.small,
    borderRadius: radii.tile,
  },
});

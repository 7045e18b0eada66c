/*
 * Asks for the phone number and its country. Both values live in the sign-in store, and
 * enterNumber takes them as a pair: typing passes the current country along, and picking a country
 * passes the current number. The keyboard's submit key and the button both call handleSend.
 */
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { PhoneField } from '@/ui/forms/PhoneField';
import { Text } from '@/ui/Text';
import { online } from '../../session/online';
import { countries } from '../../signIn/countries';
import { enterNumber, handleSend } from '../../signIn/numberSteps';
import type { SignIn } from '../../signIn/signIn';
import { BackLink, StepHeading, useWork } from './stepPieces';

export function PhoneStep({ signIn }: { signIn: SignIn }) {
  const { country, phone, message } = useStore(signIn.store);
  const isBusy = useWork(signIn);
  // Comes from the session's store, not the sign-in's. Only in recovery mode does this step offer
  // a way back, which leaves that mode; otherwise BackLink isn't mounted, and its useBack doesn't
  // run either.
  const isRecovering = useStore(online.store, (state) => state.recoveryMode);
  return (
    <>
      <StepHeading
        title="Enter your number"
        line="Enter the phone number registered with your Orvanta account."
      />
      <PhoneField
        autoFocus
        label="PHONE NUMBER"
        placeholder="812 345 6789"
        autoComplete="tel"
        returnKeyType="go"
        value={phone}
        error={message}
        onChangeText={(text) => enterNumber(signIn, text, country)}
        onSubmitEditing={() => handleSend(signIn)}
        countries={countries}
        country={country}
        searchPlaceholder="Search..."
        onCountry={(selected) => enterNumber(signIn, phone, selected)}
      />
      <Text variant="note" color="mutedText">
        {`${country.flag} ${country.name} selected · tap flag to change`}
      </Text>
      <Button label="Continue" busy={isBusy('main')} onPress={() => handleSend(signIn)} />
      {isRecovering && <BackLink label="← Not now" onPress={online.leaveRecoveryMode} />}
    </>
  );
}

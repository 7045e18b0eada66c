/*
 * Takes the one-time code and hands it to handleVerify, from the button or from the keyboard. The
 * typed code lives in the sign-in store, not in this component, and a code in receivedOtp is shown
 * in a panel for copying.
 */
import { useStore } from 'zustand';

import { groupNumber } from '@/base/phoneCountries';
import { Button } from '@/ui/Button';
import { TextField } from '@/ui/TextField';
import { handleVerify } from '../../signIn/codeStep';
import { copyToClipboard } from '../../signIn/outsideApps';
import { goBack, type SignIn } from '../../signIn/signIn';
import { BackLink, CodePanel, StepHeading, useWork } from './stepPieces';

/**
 * Limits the input and also decides when the button is enabled. "12 34 56" is stored as "123456",
 * and a seventh digit is cut off.
 */
const codeLength = 6;

export function CodeStep({ signIn }: { signIn: SignIn }) {
  // Typing clears message, so an old error disappears with the next edit. Going back empties otp
  // and receivedOtp, which keeps a code for one number from showing up after another is entered.
  const { verificationPhone, otp, receivedOtp, message } = useStore(signIn.store);
  const isBusy = useWork(signIn);
  return (
    <>
      <StepHeading
        title="Verify your number"
        line={`Code sent to ${groupNumber(verificationPhone)}`}
      />
      {receivedOtp !== '' && (
        <CodePanel
          label="RECEIVED OTP"
          value={receivedOtp}
          hint="Tap to copy OTP"
          onPress={() => copyToClipboard(signIn, receivedOtp, 'OTP code')}
        />
      )}
      <TextField
        autoFocus
        label="OTP"
        placeholder="Paste or enter OTP"
        keyboardType="number-pad"
        autoComplete="one-time-code"
        value={otp}
        error={message}
        // A copied code often contains spaces.
        onChangeText={(text) =>
          signIn.store.setState({ otp: text.replace(/\D/g, '').slice(0, codeLength), message: '' })
        }
        onSubmitEditing={() => handleVerify(signIn)}
      />
      <Button
        label="Verify account"
        busy={isBusy('main')}
        disabled={otp.length < codeLength}
        onPress={() => handleVerify(signIn)}
      />
      <BackLink
        label="← Back to phone number"
        onPress={() => goBack(signIn, 'phone', { otp: '', receivedOtp: '' })}
      />
    </>
  );
}

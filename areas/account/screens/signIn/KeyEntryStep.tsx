/*
 * Shows two steps of signing in with an existing key: typing it, and waiting for a replacement to
 * be approved. Both read keyError from the shared sign-in store and follow the same piece of work,
 * 'key'. The link for a lost key and the button of the waiting step call the same recoverKey, and
 * both steps go back to 'mak'.
 */
import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { formatKey, isWholeKey, recoverKey, verifyTypedKey } from '../../signIn/keySteps';
import { goBack, type SignIn } from '../../signIn/signIn';
import { BackLink, ErrorLine, StepHeading, useWork } from './stepPieces';

/**
 * What is typed passes through formatKey before it reaches the store, so the field shows the
 * formatted text, and the same edit clears the old error. The keyboard's submit key doesn't go
 * through the button, hence isWholeKey is checked in both places: an incomplete key reaches
 * verifyTypedKey from neither.
 */
export function KeyEntryStep({ signIn }: { signIn: SignIn }) {
  const { typedKey, keyError } = useStore(signIn.store);
  const isBusy = useWork(signIn);
  return (
    <>
      <StepHeading
        title="Enter your MAK"
        line="Enter the 16-digit Master Access Key permanently assigned to your Orvanta Identity."
      />
      <TextField
        autoFocus
        label="MASTER ACCESS KEY"
        placeholder="0000-0000-0000-0000"
        keyboardType="number-pad"
        autoComplete="off"
        value={typedKey}
        error={keyError}
        onChangeText={(text) => signIn.store.setState({ typedKey: formatKey(text), keyError: '' })}
        onSubmitEditing={() => isWholeKey(typedKey) && verifyTypedKey(signIn)}
        style={styles.digits}
      />
      <Button
        label="Verify MAK"
        busy={isBusy('key')}
        disabled={!isWholeKey(typedKey)}
        onPress={() => verifyTypedKey(signIn)}
      />
      <Button
        compact
        kind="link"
        label="Forgot or lost your MAK?"
        disabled={isBusy('key')}
        onPress={() => recoverKey(signIn)}
      />
      <BackLink label="← Back" onPress={() => goBack(signIn, 'mak')} />
    </>
  );
}

/** The office decides. Its approval leads on by itself. */
export function RecoveryReviewStep({ signIn }: { signIn: SignIn }) {
  // Selects one field, so that other changes in the store don't render this step again.
  const keyError = useStore(signIn.store, (state) => state.keyError);
  const isBusy = useWork(signIn);
  return (
    <>
      <StepHeading
        title="Recover your Orvanta account"
        line="We need additional verification before a replacement MAK can be created."
      />
      <Text variant="note" color="softText">
        Your request is with the Orvanta office. Keep this page open: it goes on as soon as the
        office has approved it.
      </Text>
      {!IS_ORVANTA_PRODUCTION && (
        <Text variant="note" color="mutedText">
          In this development build, you are the office: approve it on the server’s page /dev, under
          “Account keys”.
        </Text>
      )}
      <ErrorLine message={keyError} />
      <Button label="Check again" busy={isBusy('key')} onPress={() => recoverKey(signIn)} />
      <BackLink label="← Back" onPress={() => goBack(signIn, 'mak')} />
    </>
  );
}

/**
 * Digits of equal width keep the text from shifting as one digit replaces another.
 */
const styles = StyleSheet.create({
  digits: { fontVariant: ['tabular-nums'], letterSpacing: 0.5 },
});

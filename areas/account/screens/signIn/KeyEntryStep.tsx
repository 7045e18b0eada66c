import { StyleSheet } from 'react-native';
import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { TextField } from '@/ui/TextField';
import { formatKey, isWholeKey, recoverKey, verifyTypedKey } from '../../signIn/keySteps';
import { goBack, type SignIn } from '../../signIn/signIn';
import { BackLink, StepHeading } from './stepPieces';

export function KeyEntryStep({ signIn }: { signIn: SignIn }) {
  const { typedKey, keyError, busy } = useStore(signIn.store);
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
        busy={busy.key}
        disabled={!isWholeKey(typedKey)}
        onPress={() => verifyTypedKey(signIn)}
      />
      <Button
        compact
        kind="link"
        label="Forgot or lost your MAK?"
        disabled={busy.key}
        onPress={() => recoverKey(signIn)}
      />
      <BackLink label="← Back" onPress={() => goBack(signIn, 'mak')} />
    </>
  );
}

export const RecoveryReviewStep = ({ signIn }: { signIn: SignIn }) => (
  <>
    <StepHeading
      title="Recover your Orvanta account"
      line="We need additional verification before a replacement MAK can be created."
    />
    <BackLink label="← Back" onPress={() => goBack(signIn, 'mak')} />
  </>
);

const styles = StyleSheet.create({
  digits: { fontVariant: ['tabular-nums'], letterSpacing: 0.5 },
});

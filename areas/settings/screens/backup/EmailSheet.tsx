import { useStore } from 'zustand';

import { Button } from '@/ui/Button';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import {
  codeOf,
  emailConnection,
  requestEmailBackupCode,
  verifyEmailBackupCode,
} from '../../backup/cloud/emailConnection';
import { useSettings } from '../shell/useSettings';

/** Asks for an address, then for the code that was sent there. */
export function EmailSheet() {
  const connection = emailConnection(useSettings());
  const { isOpen, isBusy, challenge } = useStore(connection);
  const close = () => {
    if (!connection.getState().isBusy) connection.setState({ isOpen: false });
  };
  return (
    <Sheet visible={isOpen} title="Email Backup Account" onClose={close}>
      <Text variant="note" color="mutedText">
        This is a backup-only identity. It does not replace Orvanta App Auth, and Orvanta will not
        store your email-provider password.
      </Text>
      {challenge ? <CodeStep email={challenge.email} /> : <EmailStep />}
      <Button compact kind="quiet" label="Cancel" disabled={isBusy} onPress={close} />
    </Sheet>
  );
}

function EmailStep() {
  const page = useSettings();
  const connection = emailConnection(page);
  const { email, isBusy } = useStore(connection);
  const send = () => void requestEmailBackupCode(page);
  return (
    <>
      <TextField
        label="Email address"
        placeholder="name@example.com"
        keyboardType="email-address"
        autoComplete="email"
        autoCapitalize="none"
        value={email}
        onChangeText={(text) => connection.setState({ email: text })}
        onSubmitEditing={send}
      />
      <Button
        label={isBusy ? 'Sending…' : 'Send Verification Code'}
        disabled={isBusy}
        onPress={send}
      />
    </>
  );
}

function CodeStep({ email }: { email: string }) {
  const page = useSettings();
  const connection = emailConnection(page);
  const { code, isBusy } = useStore(connection);
  const verify = () => void verifyEmailBackupCode(page);
  return (
    <>
      <Text variant="note">Code sent to {email}</Text>
      <TextField
        label="Verification code"
        placeholder="6-digit code"
        keyboardType="number-pad"
        autoComplete="one-time-code"
        value={code}
        onChangeText={(text) => connection.setState({ code: codeOf(text) })}
        onSubmitEditing={verify}
        style={{ letterSpacing: code ? 8 : 0, textAlign: 'center' }}
      />
      <Button
        label={isBusy ? 'Verifying…' : 'Verify Backup Account'}
        disabled={isBusy}
        onPress={verify}
      />
      <Button
        compact
        kind="link"
        label="Use a different email"
        disabled={isBusy}
        onPress={() => connection.setState({ challenge: null, code: '' })}
      />
    </>
  );
}

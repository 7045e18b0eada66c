/*
 * Connects an email address as a backup account in two steps inside one sheet. The sheet and both
 * steps read the same store, which emailConnection gives for the page, so address and code are not
 * copied into component state. The challenge in that store picks the step: without one the address
 * is asked for, with one the code, and clearing it leads back. The requests get only the page, and
 * the busy flag from emailTasks disables the buttons while it is set.
 */
import { useStore } from 'zustand';

import { useTaskOf } from '@/store/useTask';
import { Button } from '@/ui/Button';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import {
  codeOf,
  emailConnection,
  emailTasks,
  requestEmailBackupCode,
  verifyEmailBackupCode,
} from '../../backup/cloud/emailConnection';
import { useSettings } from '../shell/useSettings';

/** Asks for an address, then for the code that was sent there. */
export function EmailSheet() {
  const page = useSettings();
  const connection = emailConnection(page);
  const { isOpen, challenge } = useStore(connection);
  const { isBusy } = useTaskOf(emailTasks(page));
  // Serves both the sheet's own close and the Cancel button. Only isOpen is set, so closing by
  // itself leaves the address, the code and the challenge in the store.
  const close = () => {
    // Cancel is disabled while busy, but the sheet's onClose is not, so this check is what keeps
    // the sheet open until the task ends.
    if (!isBusy) connection.setState({ isOpen: false });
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
  const { email } = useStore(connection);
  const { isBusy } = useTaskOf(emailTasks(page));
  // No address is passed along, so the text must already be in the store when this runs;
  // onChangeText puts it there with each keystroke.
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

/**
 * The email comes from the challenge and not from the address field. Going back clears challenge
 * and code together, so an old code is not carried into the next challenge, while the address
 * stays for correction.
 */
function CodeStep({ email }: { email: string }) {
  const page = useSettings();
  const connection = emailConnection(page);
  // Holds what codeOf makes of the typed text, not the raw input. The wide letter spacing starts
  // with the first character, so the placeholder keeps its normal spacing.
  const { code } = useStore(connection);
  const { isBusy } = useTaskOf(emailTasks(page));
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

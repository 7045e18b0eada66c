/*
 * Collects a PIN of four digits, typed twice if it is a new one, and hands it to onPin with a flag
 * that tells which of the two it is. Nothing is sent from here. The caller runs the task, and the
 * form follows it by its key to show that it is busy or what went wrong.
 */
import { useState } from 'react';

import { useFormTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import type { EnteredPin } from '../spending';
import type { WalletSession } from '../walletSession';

interface PinFormProps {
  session: WalletSession;
  hasPin: boolean;
  /** Of the task that the PIN is for. */
  task: string;
  /** Exactly what is confirmed. */
  sentence: string;
  action: string;
  onPin: (pin: EnteredPin) => void;
}

/** The last step before money moves. The first time, people choose their PIN here. */
export function PinForm({ session, hasPin, task, sentence, action, onPin }: PinFormProps) {
  const [pin, setPin] = useState('');
  const [repeated, setRepeated] = useState('');
  // Nothing here sets it back to false, so only a newly mounted form asks for the old PIN again.
  const [isReplacing, setReplacing] = useState(false);
  const { isBusy, problem } = useFormTaskOf(session.tasks, task);
  const isNew = isReplacing || !hasPin;
  const isComplete = pin.length === 4 && (!isNew || repeated.length === 4);
  // Waits until both fields are full, so nobody sees an error while still typing: after 1234, "12"
  // shows none, but "1243" does and also disables the button.
  const differs = isNew && isComplete && pin !== repeated;

  return (
    <>
      <Text color="softText">{sentence}</Text>
      {isNew && (
        <Text variant="note" color="mutedText">
          {isReplacing
            ? 'You can choose a new PIN within 15 minutes after you have signed in. If that was longer ago, sign out and in again first.'
            : 'Choose a PIN of four digits. From now on you confirm payments and withdrawals with it.'}
        </Text>
      )}
      <PinField label={isNew ? 'New PIN' : 'PIN'} autoFocus value={pin} onChange={setPin} />
      {isNew && (
        <PinField
          label="Repeat the PIN"
          value={repeated}
          onChange={setRepeated}
          error={differs ? 'The two are not the same.' : undefined}
        />
      )}
      {problem !== '' && <Banner kind="error" message={problem} />}
      <Button
        label={action}
        disabled={!isComplete || differs}
        busy={isBusy}
        onPress={() => onPin({ pin, isNew })}
      />
      {!isNew && (
        <Button compact kind="link" label="Forgot your PIN?" onPress={() => setReplacing(true)} />
      )}
    </>
  );
}

interface PinFieldProps {
  label: string;
  value: string;
  onChange: (pin: string) => void;
  error?: string;
  autoFocus?: boolean;
}

/**
 * The input mode only suggests a keyboard, and a paste can still bring other characters. "a1b2"
 * becomes "12", which is too short to confirm. The PIN stays a string, so 0123 keeps its zero.
 */
const PinField = ({ onChange, ...field }: PinFieldProps) => (
  <TextField
    {...field}
    secureTextEntry
    inputMode="numeric"
    autoComplete="off"
    maxLength={4}
    onChangeText={(text) => onChange(text.replace(/\D/g, ''))}
  />
);

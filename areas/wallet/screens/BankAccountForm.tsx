/*
 * Collects a bank and an account number and adds them to the wallet as a new account. The form
 * keeps only the two inputs; busy state and errors come from the session's newAccount task, and
 * onAdded is handed to addAccount. The button stays disabled until a bank is chosen and the number
 * has exactly ten digits.
 */
import { useState } from 'react';

import type { BankAccount } from '@/contract/wallet';
import { useFormTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ChoiceField } from '@/ui/forms/ChoiceField';
import { Text } from '@/ui/Text';
import { TextField } from '@/ui/TextField';
import { addAccount, newAccount } from '../spending';
import type { WalletSession } from '../walletSession';

interface BankAccountFormProps {
  session: WalletSession;
  banks: readonly string[];
  onAdded: (account: BankAccount) => void;
}

export function BankAccountForm({ session, banks, onAdded }: BankAccountFormProps) {
  const [bank, setBank] = useState('');
  // Holds digits only, as text so that a leading zero survives: a pasted "0123 456 789" becomes
  // "0123456789". An eleventh digit is kept and shown as an error instead of being cut off.
  const [number, setNumber] = useState('');
  const { isBusy, problem } = useFormTaskOf(session.tasks, newAccount);
  return (
    <>
      <Text variant="note" color="mutedText">
        Money only goes to an account of your own. Its bank tells Orvanta the holder’s name.
      </Text>
      <ChoiceField
        label="Bank"
        choices={banks.map((name) => ({ value: name, label: name }))}
        chosen={bank}
        onChoose={setBank}
      />
      <TextField
        label="Account number"
        placeholder="Ten digits"
        inputMode="numeric"
        // Without a `maxLength`, which would cut pasted numbers with spaces.
        value={number}
        error={number.length > 10 ? 'An account number has ten digits.' : undefined}
        onChangeText={(text) => setNumber(text.replace(/\D/g, ''))}
      />
      {problem !== '' && <Banner kind="error" message={problem} />}
      <Button
        label="Add account"
        disabled={!bank || number.length !== 10}
        busy={isBusy}
        onPress={() => void addAccount(session, { bank, number }, onAdded)}
      />
    </>
  );
}

/*
 * Asks for an amount and starts a payment that adds it to the wallet. The sheet hands everything
 * but its own visibility to the form, which parses the typed text on each render and passes the
 * result to addMoney. Busy state and errors come from the session's funding task, not from the
 * form.
 */
import { useState } from 'react';

import { decimalText, type Money, parseMoney, typedMoney } from '@/base/money';
import { useFormTaskOf } from '@/store/useTask';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { MoneyField } from '@/ui/forms/MoneyField';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { addMoney, funding } from '../spending';
import type { WalletSession } from '../walletSession';

interface AddMoneySheetProps {
  session: WalletSession;
  /** What an invoice needs, and its reference. */
  missing?: Money;
  invoice?: string;
  isOpen: boolean;
  onClose: () => void;
}

export const AddMoneySheet = ({ isOpen, onClose, ...form }: AddMoneySheetProps) => (
  <Sheet visible={isOpen} title="Add money" onClose={onClose}>
    <AddMoneyForm {...form} onDone={onClose} />
  </Sheet>
);

interface AddMoneyFormProps extends Pick<AddMoneySheetProps, 'session' | 'missing' | 'invoice'> {
  onDone: () => void;
}

function AddMoneyForm({ session, missing, invoice, onDone }: AddMoneyFormProps) {
  // Only the first render reads this. A missing amount of 5000.00 is filled in as 5000, while
  // 5000.50 keeps its decimals.
  const [typed, setTyped] = useState(
    missing ? typedMoney('', decimalText(missing).replace(/\.00$/, '')) : '',
  );
  const { isBusy, problem } = useFormTaskOf(session.tasks, funding);
  const amount = parseMoney(typed);

  // Text that doesn't parse does nothing. The sheet closes only when addMoney reports success;
  // otherwise it stays open with the typed amount, so the problem can be shown beside it.
  async function go() {
    if (amount && (await addMoney(session, amount, invoice))) onDone();
  }

  return (
    <>
      <MoneyField large autoFocus label="Amount" value={typed} onChangeText={setTyped} />
      <Text variant="note" color="mutedText">
        You pay on the payment provider’s page and come back here. Your balance changes once the
        provider confirms.
      </Text>
      {problem !== '' && <Banner kind="error" message={problem} />}
      <Button
        label="Continue to payment"
        disabled={!amount?.minor}
        busy={isBusy}
        onPress={() => void go()}
      />
    </>
  );
}

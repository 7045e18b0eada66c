/*
 * Leads through a withdrawal in one sheet: the amount and the account, a new bank account if
 * needed, then the PIN. The sheet holds the step, because its title depends on it. The form holds
 * what was typed and chosen, and stays mounted from step to step, so nothing is lost on the way.
 * The fee is part of the typed amount: the texts subtract it to say what arrives.
 */
import { useEffect, useState } from 'react';

import { formatMoney, type Money, minorUnits, parseMoney, subtractMoney } from '@/base/money';
import type { BankAccount, Wallet } from '@/contract/wallet';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ChoiceField } from '@/ui/forms/ChoiceField';
import { MoneyField } from '@/ui/forms/MoneyField';
import { Facts } from '@/ui/records/Facts';
import { Sheet } from '@/ui/Sheet';
import { Text } from '@/ui/Text';
import { type EnteredPin, withdraw, withdrawal } from '../spending';
import type { WalletSession } from '../walletSession';
import { BankAccountForm } from './BankAccountForm';
import { PinForm } from './PinForm';
import { PinNote } from './PinNote';
import { SentWithdrawals } from './SentWithdrawals';

interface WithdrawSheetProps {
  session: WalletSession;
  wallet: Wallet;
  isOpen: boolean;
  onClose: () => void;
}

const titles = { amount: 'Withdraw', account: 'Add bank account', pin: 'Confirm withdrawal' };

export function WithdrawSheet({ isOpen, onClose, ...form }: WithdrawSheetProps) {
  const { accounts } = form.wallet;
  const [step, setStep] = useState<keyof typeof titles>('amount');
  // Without a bank account there is nothing to choose from, so the account form shows whatever the
  // step is.
  const shown = accounts.length ? step : 'account';

  // Also runs after a successful withdrawal. Without the reset, the sheet would open at the PIN
  // next time.
  function close() {
    onClose();
    setStep('amount');
  }

  return (
    <Sheet visible={isOpen} title={titles[shown]} onClose={close}>
      <WithdrawForm {...form} step={shown} onStep={setStep} onDone={close} />
    </Sheet>
  );
}

interface WithdrawFormProps extends Pick<WithdrawSheetProps, 'session' | 'wallet'> {
  step: keyof typeof titles;
  onStep: (step: keyof typeof titles) => void;
  onDone: () => void;
}

function WithdrawForm({ session, wallet, step, onStep, onDone }: WithdrawFormProps) {
  const { forgetDone } = session.sentWithdrawals;
  // A new form means a new withdrawal. Those that the history already shows are forgotten, so the
  // same amount to the same account gets a new id; those still open keep theirs. The void matters,
  // as React would take a returned promise for a cleanup function.
  useEffect(() => void forgetDone(), [forgetDone]);
  const [typed, setTyped] = useState('');
  const [chosen, setChosen] = useState('');
  // The person's choice comes first, then the first usable account. The last resort is one that
  // can't be used, so that the field can say why.
  const account =
    wallet.accounts.find((known) => known.id === chosen) ??
    wallet.accounts.find(({ isUsable }) => isUsable) ??
    wallet.accounts[0];
  const amount = parseMoney(typed);
  const problem = amount ? problemOf(amount, wallet) : '';

  if (step === 'account' || !account) {
    return (
      <BankAccountForm
        session={session}
        banks={wallet.banks}
        onAdded={(added) => {
          // Selects the new account, which would otherwise lose to an older usable one.
          setChosen(added.id);
          onStep('amount');
        }}
      />
    );
  }

  const fee = minorUnits(wallet.fee);
  const isReady = amount !== null && !problem && account.isUsable && !wallet.withdrawalsWait;

  // If the withdrawal fails, the sheet stays at the PIN, where PinForm shows the problem of the
  // same task. The first check is for TypeScript, which forgets in a function declaration what the
  // render has already ruled out.
  async function confirm(pin: EnteredPin) {
    if (!amount || !account) return;
    if (await withdraw(session, { account: account.id, amount }, pin)) onDone();
  }

  // Without a readable amount the code falls through to the amount form.
  if (step === 'pin' && amount) {
    return (
      <PinForm
        session={session}
        hasPin={wallet.hasPin}
        task={withdrawal}
        sentence={`${formatMoney(subtractMoney(amount, fee))} goes to ${account.holder}, ${account.bank}, account ${account.number}. The fee is ${formatMoney(fee)}.`}
        action={`Withdraw ${formatMoney(amount)}`}
        onPin={(pin) => void confirm(pin)}
      />
    );
  }

  return (
    <>
      <SentWithdrawals session={session} wallet={wallet} />
      {wallet.withdrawalsWait !== '' && <Banner kind="warning" message={wallet.withdrawalsWait} />}
      <MoneyField
        large
        autoFocus
        label="Amount"
        aside={`${formatMoney(minorUnits(availableIn(wallet)))} available`}
        value={typed}
        onChangeText={setTyped}
        error={problem}
      />
      {wallet.disputed > 0 && (
        <Text variant="note" color="mutedText">
          {formatMoney(minorUnits(wallet.disputed))} has to stay until an open case has ended.
        </Text>
      )}
      <ChoiceField
        showsNote
        icon="business-outline"
        label="To"
        choices={wallet.accounts.map(({ id: value, holder, bank, number }) => ({
          value,
          label: holder,
          note: `${bank} ${number}`,
        }))}
        chosen={account.id}
        onChoose={setChosen}
        error={accountProblem(account)}
      />
      <Button
        compact
        kind="link"
        icon="add"
        label="Add a bank account"
        onPress={() => onStep('account')}
      />
      <Facts
        facts={[{ label: 'Fee', value: formatMoney(fee) }]}
        total={
          amount && !problem
            ? { label: 'You receive', value: formatMoney(subtractMoney(amount, fee)) }
            : undefined
        }
      />
      <Text variant="note" color="mutedText">
        The amount is held now. It comes back if the withdrawal is rejected.
      </Text>
      <Button
        label={amount && !problem ? `Withdraw ${formatMoney(amount)}` : 'Withdraw'}
        disabled={!isReady}
        onPress={() => onStep('pin')}
      />
      <PinNote />
    </>
  );
}

function accountProblem({ isUsable, isRefused }: BankAccount): string | undefined {
  if (isUsable) return undefined;
  return isRefused
    ? 'Orvanta has not accepted this account.'
    : 'The bank knows this account under another name. You can use it once Orvanta has approved it.';
}

const availableIn = ({ balance, disputed }: Wallet) => Math.max(balance - disputed, 0);

/**
 * The order picks the most fitting message. With a balance of 10000, 4000 disputed and a fee of
 * 50, an amount of 12000 is more than the balance, 7000 is more than the 6000 available, 50 only
 * covers the fee, and 51 passes. Zero fails even without a fee.
 */
function problemOf({ minor }: Money, wallet: Wallet): string {
  if (minor > wallet.balance) return 'There is not that much in your wallet.';
  if (minor > availableIn(wallet)) return 'A part of your money has to stay for now.';
  return minor <= wallet.fee ? 'This is no more than the fee.' : '';
}

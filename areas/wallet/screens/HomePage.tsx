/*
 * Shows the wallet's home page: the balance, invoices to pay and the history of movements. The
 * wallet comes from the session's overview store and the movements from its history list, with
 * Overview drawn as the header of that list. Pressing an invoice, here or through a movement,
 * calls session.show, which changes the session's view instead of navigating. Orders are
 * different: they are left for the workspace, and the router then goes to the services tab.
 */
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';

import { formatMoney, minorUnits } from '@/base/money';
import type { Wallet, WalletMovement } from '@/contract/wallet';
import { leaveForWorkspace } from '@/navigation/leaveForWorkspace';
import { useHour } from '@/server/useHour';
import { Avatar } from '@/ui/Avatar';
import { Banner } from '@/ui/Banner';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { IconTile } from '@/ui/IconTile';
import { ListRow } from '@/ui/ListRow';
import { ListStatus } from '@/ui/ListStatus';
import { LoadedList } from '@/ui/LoadedList';
import { useIsBelowHeader } from '@/ui/OwnHeader';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { SectionLabel } from '@/ui/SectionLabel';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { invoiceOf, type WalletSession } from '../walletSession';
import { AddMoneySheet } from './AddMoneySheet';
import { MovementRow } from './MovementRow';
import { SentWithdrawals } from './SentWithdrawals';
import { WithdrawSheet } from './WithdrawSheet';

interface HomePageProps {
  session: WalletSession;
  onClose: () => void;
}

export function HomePage({ session, onClose }: HomePageProps) {
  // The wallet is the first row of the overview list, and undefined while that list has no rows.
  const wallet = useStore(session.overview.store, ({ rows }) => rows[0]);
  const hour = useHour();
  const router = useRouter();
  // Settings has one that leads back to its menu.
  const header = !useIsBelowHeader() && <ScreenHeader title="Cofra" onBack={onClose} />;
  // The hooks stand above this return because React needs them in the same order on each render;
  // one placed below it would be skipped while there is no wallet. ListStatus gets the whole list,
  // so it can tell why there is nothing to show.
  if (!wallet) {
    return (
      <Screen scrolls={false} header={header}>
        <ListStatus
          list={session.overview}
          empty={{ icon: 'wallet-outline', title: 'There is no wallet yet' }}
        />
      </Screen>
    );
  }
  // Decides what pressing a movement does. An invoice that is found in the wallet comes first,
  // even if the movement also names an order. Otherwise the order is opened, and a movement with
  // neither gets undefined, so its row has no press action. A movement whose invoice can't be
  // found still leads to its order if it has one.
  function purposeOf({ invoice, order }: WalletMovement) {
    if (invoiceOf(wallet, invoice)) return () => session.show(invoice);
    if (!order) return undefined;
    return () => {
      // The order is left before the tab changes, and the result isn't awaited, so the navigation
      // follows at once.
      void leaveForWorkspace({
        target: 'business_order',
        recordId: order,
        news: 'This is an order of your business.',
      });
      router.navigate('/(tabs)/services');
    };
  }

  return (
    <Screen scrolls={false} header={header}>
      <LoadedList
        list={session.history}
        header={<Overview session={session} wallet={wallet} />}
        empty={{
          icon: 'receipt-outline',
          title: 'No payments yet',
          note: 'What comes in and goes out will be listed here.',
        }}
      >
        {(movement, index) => (
          <MovementRow
            movement={movement}
            separator={index > 0}
            hour={hour}
            onPress={purposeOf(movement)}
          />
        )}
      </LoadedList>
    </Screen>
  );
}

/**
 * Draws what stands above the history, from warnings down to the two sheets. Withdrawing is
 * possible only when the balance is more than the fee: with a fee of 5000, a balance of 5000 keeps
 * the button disabled, since nothing would be left to send, and 5001 enables it.
 */
function Overview({ session, wallet }: { session: WalletSession; wallet: Wallet }) {
  // Both are empty strings when there is nothing to tell, and their banners are then left out.
  const { missing, notice } = useStore(session.view);
  // One state serves both sheets, so they can't be open together; null closes both.
  const [sheet, setSheet] = useState<'add' | 'withdraw' | null>(null);
  // The length of this formatted text, with its sign and separators, also picks the type size: up
  // to 11 characters are shown large, and 12 or more in the smaller title style.
  const balance = formatMoney(minorUnits(wallet.balance));
  // With no open invoice, the "To pay" section is left out along with its label.
  const toPay = wallet.invoices.filter(({ state }) => state === 'open');
  return (
    <View style={styles.overview}>
      {missing !== '' && (
        <Banner kind="warning" message={`The invoice ${missing} was not found.`} />
      )}
      {notice !== '' && <Banner kind="info" message={notice} />}
      {/* Where the news of it leads. */}
      {wallet.withdrawalsWait !== '' && <Banner kind="warning" message={wallet.withdrawalsWait} />}
      <SentWithdrawals session={session} wallet={wallet} />
      <Card style={styles.balance}>
        <View style={styles.line}>
          <View style={styles.fill}>
            <Text variant="label" color="mutedText">
              Balance
            </Text>
            <Text
              variant={balance.length > 11 ? 'title' : 'display'}
              accessibilityRole="none"
              numberOfLines={1}
              maxFontSizeMultiplier={1.2}
              adjustsFontSizeToFit
            >
              {balance}
            </Text>
          </View>
          <IconTile icon="wallet-outline" color="wallet" />
        </View>
        <ButtonRow>
          <Button icon="add" label="Add money" onPress={() => setSheet('add')} />
          <Button
            kind="quiet"
            label="Withdraw"
            disabled={wallet.balance <= wallet.fee}
            onPress={() => setSheet('withdraw')}
          />
        </ButtonRow>
      </Card>

      {toPay.length > 0 && (
        <>
          <SectionLabel style={styles.label}>To pay</SectionLabel>
          <Card padded={false}>
            {toPay.map(({ reference, business, title, number, balance }, index) => (
              <ListRow
                key={reference}
                inset
                shortNote
                chevron
                separator={index > 0}
                leading={<Avatar name={business} />}
                title={business || 'A business'}
                note={[title, number].filter(Boolean).join(' · ')}
                trailing={<Text variant="strong">{formatMoney(minorUnits(balance))}</Text>}
                onPress={() => session.show(reference)}
              />
            ))}
          </Card>
        </>
      )}
      <SectionLabel style={styles.label}>History</SectionLabel>

      <AddMoneySheet session={session} isOpen={sheet === 'add'} onClose={() => setSheet(null)} />
      <WithdrawSheet
        session={session}
        wallet={wallet}
        isOpen={sheet === 'withdraw'}
        onClose={() => setSheet(null)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  overview: { gap: spacing.snug, paddingHorizontal: spacing.gutter, paddingTop: spacing.tiny },
  balance: { gap: spacing.medium },
  line: { flexDirection: 'row', alignItems: 'flex-start', gap: spacing.snug },
  fill: { flex: 1 },
  label: { marginTop: spacing.snug },
});

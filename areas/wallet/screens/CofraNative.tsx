/*
 * Opens a wallet session and shows either the home page or one invoice, as the session's view
 * says. The invoice is looked up again in the current wallet on each render, so changes to the
 * wallet reach the open page. The session also learns whether the screen is seen.
 */
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';

import { DoublePressShield } from '@/ui/DoublePressShield';
import { useIsSeen } from '@/ui/IsShown';
import { useOpened } from '@/ui/useOpened';
import { invoiceOf, openWalletSession, type WalletSession } from '../walletSession';
import { HomePage } from './HomePage';
import { InvoicePage } from './InvoicePage';

interface CofraNativeProps {
  /** Called when the user leaves the wallet. */
  onClose: () => void;
}

export function CofraNative({ onClose }: CofraNativeProps) {
  const session = useOpened(openWalletSession);
  // Nothing is drawn until there is a session.
  return session && <Wallet session={session} onClose={onClose} />;
}

function Wallet({ session, onClose }: CofraNativeProps & { session: WalletSession }) {
  const reference = useStore(session.view, ({ invoice }) => invoice);
  const wallet = useStore(session.overview.store, ({ rows }) => rows[0]);
  const known = invoiceOf(wallet, reference);
  const [seen, setSeen] = useState(known);
  // Remembers the last invoice that was found. Setting state during render is fine here because
  // the condition is false on the next pass. If the invoice then vanishes while its reference is
  // still shown, this copy stays on screen as cancelled; a copy with another reference isn't used.
  if (known && known !== seen) setSeen(known);
  // Its order may be deleted while somebody reads it.
  const isGone = !known && seen?.reference === reference;
  const invoice = isGone ? { ...seen, state: 'cancelled' } : known;
  const isOnInvoice = invoice !== null;

  const isSeen = useIsSeen();
  useEffect(() => session.setSeen(isSeen), [session, isSeen]);

  return (
    <>
      {wallet && invoice ? (
        <InvoicePage key={reference} session={session} wallet={wallet} invoice={invoice} />
      ) : (
        <HomePage session={session} onClose={onClose} />
      )}
      <DoublePressShield page={isOnInvoice} />
    </>
  );
}

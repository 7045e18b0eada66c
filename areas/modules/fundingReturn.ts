import { walletViewKey } from '@/areas/wallet/storedKeys';
import { CORE_ROUTES } from '@/navigation/feature/coreNavigation';
import { inbox } from '@/navigation/inbox';
import { rememberLastRoute } from '@/navigation/lastRoute';
import { rememberServiceSelection } from './serviceSelection';

/** After a payment, the wallet opens on its home view, even after a restart. */
export async function prepareWalletReturn(): Promise<void> {
  inbox.leave({ pendingOpenCofra: true, pendingCofraView: 'home' });
  await Promise.all([
    rememberLastRoute(CORE_ROUTES.cofra),
    rememberServiceSelection('cofra'),
    walletViewKey.set('home').catch(() => {}),
  ]);
}

/*
 * Sends both wallet push targets to the services tab, after leaving pendingOpenCofra in the inbox.
 */
import { inbox } from '@/navigation/inbox';
import type { PushTargets } from '@/server/pushFields';

function openWallet() {
  inbox.leave({ pendingOpenCofra: true });
  return '/(tabs)/services' as const;
}

export const walletTargets: PushTargets = { wallet: openWallet, cofra: openWallet };

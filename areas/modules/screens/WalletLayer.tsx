import { useNavigation, useRouter } from 'expo-router';
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { CofraNative } from '@/areas/wallet/screens/CofraNative';
import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { CORE_ROUTES } from '@/navigation/feature/coreNavigation';
import { inbox } from '@/navigation/inbox';
import { orvantaTabBarStyle } from '@/navigation/tabBarStyle';
import { useInbox } from '@/navigation/useInbox';
import { onBackAction } from '@/platform/touch/backAction';
import { useColors } from '@/ui/theme';
import { openOrvantaModule } from '../moduleActions';
import type { ModuleRegistryRecord } from '../moduleRecord';
import { ORVANTA_SERVICE_MODULES } from '../serviceModules';
import { createServiceSelection } from '../serviceSelection';

const tailoring = ORVANTA_SERVICE_MODULES.find(({ id }) => id === 'brovik-manager')!;

interface WalletLayerProps {
  isInView: boolean;
  records: ModuleRegistryRecord[];
  children: ReactNode;
}

/** Covers the Services screen while the wallet is open. */
export function WalletLayer({ isInView, records, children }: WalletLayerProps) {
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  const router = useRouter();
  const [wallet] = useState(createServiceSelection);
  const isOpen = useStore(wallet.store, ({ selection }) => selection === 'cofra');

  useEffect(() => {
    if (!isInView) return;
    void wallet.resume();
    return wallet.leave;
  }, [isInView, records, wallet]);
  useInbox('pendingOpenCofra', () => wallet.select('cofra'));
  useInbox('pendingShowModules', () => wallet.select(null));
  const openWorkspace = (waiting = '') =>
    openOrvantaModule(tailoring).then(
      () => wallet.select(null),
      (error) => {
        console.warn('[Services] The tailoring workspace stays closed', error);
        if (!waiting) return;
        wallet.select(null);
        const { subtitle } = tailoring;
        brovikAlertAlert(subtitle, `${waiting} It waits in ${subtitle}: install or open it here.`);
      },
    );
  useInbox('pendingOpenWorkspace', (waiting) => void openWorkspace(waiting));
  useInbox('pendingPaymentReturn', (origin) => {
    if (origin !== 'workspace') {
      wallet.select(null);
      inbox.leave({ pendingMessageConvId: origin.conversationId });
      router.navigate(CORE_ROUTES.messages);
      return;
    }
    void openWorkspace();
  });

  useEffect(() => {
    const tabBarStyle = isOpen ? { display: 'none' } : orvantaTabBarStyle(bottom);
    navigation.setOptions({ tabBarStyle });
  }, [isOpen, bottom, navigation]);

  useEffect(
    () => (isOpen && isInView ? onBackAction(() => wallet.select(null)) : undefined),
    [isOpen, isInView, wallet],
  );

  return (
    <>
      {/* Otherwise screen readers also read what is beneath the wallet. */}
      <View aria-hidden={isOpen} style={[styles.fill, isOpen && styles.covered]}>
        {children}
      </View>
      {isOpen && (
        <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.background }]}>
          <CofraNative onClose={() => wallet.select(null)} />
        </View>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // In browsers, it keeps the focus out.
  covered: { visibility: 'hidden' } as ViewStyle,
});

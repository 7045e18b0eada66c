/*
 * Shows the wallet over the Services screen and carries out requests left in the inbox: open the
 * wallet, show the modules, open a module or return from a payment. Whether the wallet is open
 * lives in a selection store that this layer creates once. The tab bar, the hidden list and the
 * wallet itself all follow that one value.
 */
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
import { useBack } from '@/navigation/useBack';
import { useInbox } from '@/navigation/useInbox';
import { useColors } from '@/ui/theme';
import { openOrvantaModule } from '../moduleActions';
import type { ModuleRegistryRecord } from '../moduleRecord';
import { getOrvantaServiceModuleDefinition } from '../serviceModules';
import { createServiceSelection, rememberServiceSelection } from '../serviceSelection';

interface WalletLayerProps {
  isInView: boolean;
  records: ModuleRegistryRecord[];
  children: ReactNode;
}

/** Covers the Services screen while the wallet is open. */
export function WalletLayer({ isInView, records, children }: WalletLayerProps) {
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  const router = useRouter();
  const [wallet] = useState(createServiceSelection);
  const isOpen = useStore(wallet.store, ({ selection }) => selection === 'cofra');

  // The cleanup runs when the screen goes out of view, but also before each new `records` array,
  // so a change of records means a leave followed by a resume.
  useEffect(() => {
    if (!isInView) return;
    void wallet.resume();
    return wallet.leave;
  }, [isInView, records, wallet]);
  useInbox('pendingOpenCofra', () => wallet.select('cofra'));
  useInbox('pendingShowModules', () => wallet.select(null));
  const openModule = (id: string, news = '') => {
    // The id has to be in the catalogue: an unknown one fails at the next use of `module`.
    const module = getOrvantaServiceModuleDefinition(id)!;
    // Browsers leave this page for the module, and remember nothing after it.
    void rememberServiceSelection(null);
    return openOrvantaModule(module).then(
      () => wallet.select(null),
      (error) => {
        console.warn(`[Services] ${module.name} stays closed`, error);
        // Without news the failure is only logged and the wallet stays as it was. With news, the
        // wallet closes first, so that the list with the install button is in sight behind the
        // alert.
        if (!news) return;
        wallet.select(null);
        const { subtitle } = module;
        brovikAlertAlert(subtitle, `${news} It waits in ${subtitle}: install or open it here.`);
      },
    );
  };
  useInbox('pendingOpenModule', ({ id, news }) => void openModule(id, news));
  useInbox('pendingPaymentReturn', (origin) => {
    if (origin !== 'workspace') {
      wallet.select(null);
      // Left before navigating, so that the conversation's id is already waiting when the messages
      // open.
      inbox.leave({ pendingMessageConvId: origin.conversationId });
      router.navigate(CORE_ROUTES.messages);
      return;
    }
    void openModule('brovik-manager');
  });

  // Runs again when the bottom inset changes, since the visible bar's style depends on it.
  useEffect(() => {
    const tabBarStyle = isOpen ? { display: 'none' } : orvantaTabBarStyle(bottom);
    navigation.setOptions({ tabBarStyle });
  }, [isOpen, bottom, navigation]);

  // The list is hidden, not removed, so its search text is still there when the wallet closes.
  return (
    <>
      {/* Otherwise screen readers also read what is beneath the wallet. */}
      <View aria-hidden={isOpen} style={[styles.fill, isOpen && styles.covered]}>
        {children}
      </View>
      {isOpen && <OpenWallet onClose={() => wallet.select(null)} />}
    </>
  );
}

/**
 * A component of its own, so that the back handler exists only while the wallet is shown; a hook
 * can't be called conditionally in WalletLayer.
 */
function OpenWallet({ onClose }: { onClose: () => void }) {
  const colors = useColors();
  useBack(onClose);
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.background }]}>
      <CofraNative onClose={onClose} />
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // In browsers, it keeps the focus out.
  covered: { visibility: 'hidden' } as ViewStyle,
});

import { useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { CofraNative } from '@/areas/wallet/screens/CofraNative';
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
}

/** Covers the Services screen while the wallet is open. */
export function WalletLayer({ isInView, records }: WalletLayerProps) {
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  const [wallet] = useState(createServiceSelection);
  const isOpen = useStore(wallet.store, ({ selection }) => selection === 'cofra');

  useEffect(() => {
    if (!isInView) return;
    void wallet.resume();
    return wallet.leave;
  }, [isInView, records, wallet]);
  useInbox('pendingOpenCofra', () => wallet.select('cofra'));
  useInbox('pendingWorkspaceReturn', () => {
    openOrvantaModule(tailoring).then(
      () => wallet.select(null),
      (error) => console.warn('[Services] The wallet stays open', error),
    );
  });

  useEffect(() => {
    const tabBarStyle = isOpen ? { display: 'none' } : orvantaTabBarStyle(bottom);
    navigation.setOptions({ tabBarStyle });
  }, [isOpen, bottom, navigation]);

  useEffect(
    () => (isOpen && isInView ? onBackAction(() => wallet.select(null)) : undefined),
    [isOpen, isInView, wallet],
  );

  if (!isOpen) return null;
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.background }]}>
      <CofraNative onClose={() => wallet.select(null)} />
    </View>
  );
}

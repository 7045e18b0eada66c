/*
 * Lays the wallet over its parent while the selection is "cofra" and draws nothing otherwise. The
 * selection lives in a store of its own, which the effects, the back action and the close button
 * all use. Closing always means selecting null; the tab bar and the back listener then follow from
 * isOpen.
 */
import { useNavigation } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import type { ModuleRegistryRecord } from '@/lib/modules/moduleRecord';
import { createServiceSelection } from '@/lib/modules/serviceSelection';
import { onBackAction } from '@/platform/touch/backAction';
import { orvantaTabBarStyle } from '../navigation/tabBarStyle';
import { useColors } from '../ui/theme';
import { CofraNative } from '../wallet/CofraNative';

interface WalletLayerProps {
  isInView: boolean;
  records: ModuleRegistryRecord[];
}

/** The wallet, over the whole Services screen, while it is open. */
export function WalletLayer({ isInView, records }: WalletLayerProps) {
  const colors = useColors();
  const { bottom } = useSafeAreaInsets();
  const navigation = useNavigation();
  // Passed as a function, so React creates one selection per mount and keeps it through later
  // renders.
  const [wallet] = useState(createServiceSelection);
  const isOpen = useStore(wallet.store, ({ selection }) => selection === 'cofra');

  useEffect(() => {
    if (!isInView) return;
    void wallet.resume();
    // Runs when the screen goes out of view, and also between two resumes when records change.
    return wallet.leave;
  }, [isInView, records, wallet]);

  useEffect(() => {
    const tabBarStyle = isOpen ? { display: 'none' } : orvantaTabBarStyle(bottom);
    navigation.setOptions({ tabBarStyle });
  }, [isOpen, bottom, navigation]);

  // Listens only while the wallet is open and in view, so that it does not take the back action
  // from other screens.
  useEffect(
    () => (isOpen && isInView ? onBackAction(() => wallet.select(null)) : undefined),
    [isOpen, isInView, wallet],
  );

  // Stands below the effects because hooks have to run on each render, and the tab bar must come
  // back when the wallet closes.
  if (!isOpen) return null;
  return (
    <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.background }]}>
      <CofraNative onClose={() => wallet.select(null)} />
    </View>
  );
}

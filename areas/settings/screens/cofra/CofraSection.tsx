import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';

import { CofraNative } from '@/areas/wallet/screens/CofraNative';
import type { Section } from '../sections.types';
import { useSettings } from '../shell/useSettings';

export const cofra: Section = {
  id: 'cofra',
  title: 'Cofra',
  note: 'Wallet identity and payment settings',
  icon: 'wallet-outline',
  tint: 'sand',
  Content: CofraSection,
  wayOut: 'profile',
  fills: true,
};

function CofraSection() {
  const page = useSettings();
  const insets = useSafeAreaInsets();
  return (
    // The wallet is a screen of its own. Here the phone's upper edge is already taken care of.
    <SafeAreaInsetsContext value={{ ...insets, top: 0 }}>
      <CofraNative onClose={() => page.select('profile')} />
    </SafeAreaInsetsContext>
  );
}

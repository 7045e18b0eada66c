import { CofraNative } from '@/areas/wallet/screens/CofraNative';
import { ClearAbove } from '@/ui/ClearAbove';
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
  return (
    // The wallet is a screen of its own. Here the phone's upper edge is already taken care of.
    <ClearAbove>
      <CofraNative onClose={() => page.select('profile')} />
    </ClearAbove>
  );
}

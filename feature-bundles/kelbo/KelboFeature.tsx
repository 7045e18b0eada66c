import { SafeAreaProvider } from 'react-native-safe-area-context';

import { useAppStore } from '@/store/appStore';
import { KelboFeatureRoot } from './KelboFeatureRoot';

/** Starts anew for each person, and when the app's store has told who it is. */
export function KelboFeature() {
  const userId = useAppStore(({ user }) => user?.ovUserId || user?.uid || '');
  return (
    <SafeAreaProvider>
      <KelboFeatureRoot key={userId} />
    </SafeAreaProvider>
  );
}

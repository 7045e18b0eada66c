import { SafeAreaProvider } from 'react-native-safe-area-context';

import { BrovikManagerFeatureRoot } from './BrovikManagerFeatureRoot';

export const BrovikManagerFeature = () => (
  <SafeAreaProvider>
    <BrovikManagerFeatureRoot />
  </SafeAreaProvider>
);

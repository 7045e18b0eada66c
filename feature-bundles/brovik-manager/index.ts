import { BrovikManagerFeatureRoot } from '@/areas/brovik/screens/BrovikManagerFeatureRoot';
import { runFeature } from '../frame/runFeature';

runFeature({
  name: 'Brovik Manager',
  component: 'BrovikManagerFeature',
  bridgeName: 'BrovikManagerFeatureBridge',
  handOffWarning: '[BrovikManagerFeature] return-to-base failed',
  Content: BrovikManagerFeatureRoot,
});

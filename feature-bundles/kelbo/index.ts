import { KelboFeatureRoot } from '@/areas/kelbo/screens/KelboFeatureRoot';
import { runFeature } from '../frame/runFeature';

runFeature({
  name: 'Kelbo',
  component: 'KelboFeature',
  bridgeName: 'KelboFeatureBridge',
  handOffWarning: '[Kelbo] Core route handoff failed',
  Content: KelboFeatureRoot,
});

import { registerFeature } from '@/platform/modules/registerFeature';
import type { Feature } from './Feature';
import { FeatureFrame } from './FeatureFrame';

export function runFeature(feature: Feature): void {
  const Root = () => <FeatureFrame feature={feature} />;
  registerFeature(feature.component, () => Root);
}

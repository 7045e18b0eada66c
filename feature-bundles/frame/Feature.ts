import type { ComponentType } from 'react';

import type { FeatureBridgeName } from '@/platform/modules/featureBridge.types';

/** A part of Orvanta that Google Play installs separately, as a script of its own. */
export interface Feature {
  name: string;
  /** The name by which Android opens the feature. */
  component: string;
  bridgeName: FeatureBridgeName;
  /** Logged when the main app can't be opened. */
  handOffWarning: string;
  /** All that the feature shows. It is mounted anew for each person. */
  Content: ComponentType;
}

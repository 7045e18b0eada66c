import type { ComponentProps } from 'react';

import { ClearAbove } from '@/ui/ClearAbove';
import { Screen } from '@/ui/Screen';
import type { CoreTarget } from './coreNavigation';
import { FeatureServiceHeader } from './FeatureServiceHeader';
import { useMainApp } from './MainApp';

interface FeatureScreenProps extends Omit<ComponentProps<typeof Screen>, 'header'> {
  serviceName: string;
  /** In place of leaving at once, for example to save something before. */
  onServices?: () => void;
  onRoute?: (target: CoreTarget) => void;
}

/** A screen of a feature, under the header that leads back into Orvanta. */
export function FeatureScreen({
  serviceName,
  onServices,
  onRoute,
  children,
  ...screen
}: FeatureScreenProps) {
  const mainApp = useMainApp();
  return (
    <Screen
      hasEdge={false}
      {...screen}
      header={
        <FeatureServiceHeader
          serviceName={serviceName}
          onServices={onServices ?? mainApp.showServices}
          onRoute={onRoute ?? mainApp.open}
        />
      }
    >
      {/* Pages in it may be screens of their own. */}
      <ClearAbove>{children}</ClearAbove>
    </Screen>
  );
}

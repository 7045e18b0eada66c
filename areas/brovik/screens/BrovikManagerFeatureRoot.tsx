import { useState } from 'react';

import { FeatureScreen } from '@/navigation/feature/FeatureScreen';
import { useMainApp } from '@/navigation/feature/MainApp';
import { BrovikEntryChooser } from './BrovikEntryChooser';
import { BrovikManagerNative, type WorkspaceMode } from './BrovikManagerNative';

/** Lets people choose how to use Brovik Manager, then shows the workspace for it. */
export function BrovikManagerFeatureRoot() {
  const [mode, setMode] = useState<WorkspaceMode>();
  const { openChat, openWallet } = useMainApp();
  return (
    <FeatureScreen serviceName="Brovik Manager" padded={false}>
      {mode ? (
        <BrovikManagerNative
          initialMode={mode}
          onOpenMessages={openChat}
          onOpenCofra={openWallet}
        />
      ) : (
        <BrovikEntryChooser onChoose={setMode} />
      )}
    </FeatureScreen>
  );
}

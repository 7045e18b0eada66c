import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { FeatureServiceHeader } from '@/areas/modules/screens/FeatureServiceHeader';
import { useIsStoreLoaded } from '@/areas/modules/screens/useIsStoreLoaded';
import { Screen } from '@/ui/Screen';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { BrovikEntryChooser } from './BrovikEntryChooser';
import { BrovikManagerNative, type WorkspaceMode } from './BrovikManagerNative';
import { closeFeature, openCofra, returnToBase } from './brovikBridge';

/** Lets people choose how to use Brovik Manager, then shows the workspace for it. */
export function BrovikManagerFeatureRoot() {
  const [mode, setMode] = useState<WorkspaceMode>();
  const isStoreLoaded = useIsStoreLoaded();
  return (
    <Screen
      padded={false}
      header={
        <FeatureServiceHeader
          serviceName="Brovik Manager"
          onServices={closeFeature}
          onRoute={returnToBase}
        />
      }
    >
      {!mode && <BrovikEntryChooser onChoose={setMode} />}
      {mode && !isStoreLoaded && (
        <View style={styles.loading}>
          <Spinner />
          <Text color="mutedText">Opening workspace…</Text>
        </View>
      )}
      {mode && isStoreLoaded && (
        <BrovikManagerNative
          initialMode={mode}
          onOpenMessages={(payload) => returnToBase('messages', payload)}
          onOpenCofra={openCofra}
        />
      )}
    </Screen>
  );
}

const styles = StyleSheet.create({
  loading: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.snug },
});

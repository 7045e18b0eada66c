/*
 * Shows the mode chooser, a spinner or the workspace, depending on two pieces of state: the chosen
 * mode and the loaded component. A choice sets the mode at once and then loads the workspace. A
 * pending target found in the inbox takes the same path without a choice, both at the start and on
 * each return to the foreground.
 */
import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { FeatureScreen } from '@/navigation/feature/FeatureScreen';
import { keptInbox } from '@/navigation/inbox';
import { onReturnToForeground } from '@/platform/app/appState';
import { Spinner } from '@/ui/Spinner';
import { Text } from '@/ui/Text';
import { spacing } from '@/ui/theme';
import { ModeChooser } from '../workspace/screens/ModeChooser';
import type { BrovikWorkspaceMode } from '../workspace/tabs';

type Workspace = ComponentType<{ initialMode: BrovikWorkspaceMode }>;

/** Whether the main app has sent the person here for something, which also says on which side it is. */
async function hasPendingTarget(): Promise<boolean> {
  const targets = await Promise.all([
    keptInbox.look('BROVIK_PENDING_FIND_TAILOR_SHOP_ID'),
    keptInbox.look('BROVIK_PENDING_NOTIFICATION_TARGET'),
    keptInbox.look('pendingBrovikManagerReturnContext'),
  ]);
  // One entry is enough.
  return targets.some(Boolean);
}

/** Lets people choose how to use Brovik Manager, then shows the workspace for it. */
export function BrovikManagerFeatureRoot() {
  const [mode, setMode] = useState<BrovikWorkspaceMode>();
  const [Workspace, setWorkspace] = useState<Workspace>();

  async function startWorkspace(chosen: BrovikWorkspaceMode) {
    setMode(chosen);
    try {
      // Only now, so that the choice shows at once.
      const { BrovikManagerNative } = await import('./BrovikManagerNative');
      // Wrapped in a function, because React would call a bare component as a state updater
      // instead of storing it.
      setWorkspace(() => BrovikManagerNative);
    } catch (error) {
      console.error('[BM] Deferred workspace initialization failed', error);
      // Brings the chooser back, so the person can try again.
      setMode(undefined);
    }
  }

  const followTarget = useEffectEvent(() => {
    // Undefined means that nothing is chosen yet, while null is a mode that opens the workspace
    // without a side. A target therefore never overrides a choice already made. As an effect event
    // this reads the current mode, though the effect below runs once.
    if (mode === undefined) void startWorkspace(null);
  });
  useEffect(() => {
    const look = () =>
      void hasPendingTarget().then(
        (hasTarget) => hasTarget && followTarget(),
        (error) => console.warn('[BM] Deferred target detection unavailable', error),
      );
    look();
    // Hands the unsubscribe function to React for the unmounting.
    return onReturnToForeground(look);
  }, []);

  return (
    <FeatureScreen serviceName="Brovik Manager" scrolls={false} aboveTabs>
      {mode === undefined && <ModeChooser onChoose={startWorkspace} />}
      {mode !== undefined && !Workspace && <Opening />}
      {mode !== undefined && Workspace && <Workspace initialMode={mode} />}
    </FeatureScreen>
  );
}

const Opening = () => (
  <View style={styles.opening}>
    <Spinner />
    <Text color="mutedText">Opening workspace…</Text>
  </View>
);

const styles = StyleSheet.create({
  opening: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.snug },
});

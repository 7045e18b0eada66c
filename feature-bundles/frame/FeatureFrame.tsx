import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { useStore } from 'zustand';

import { installNativeAlertBridge } from '@/base/alerts/alertBus';
import { FeatureScreen } from '@/navigation/feature/FeatureScreen';
import { MainAppContext } from '@/navigation/feature/MainApp';
import { useBack } from '@/navigation/useBack';
import { nativeAlert } from '@/platform/app/nativeAlert';
import { BriefNotice } from '@/ui/alerts/BriefNotice';
import BrovikAlertHost from '@/ui/alerts/BrovikAlertHost';
import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { ErrorState } from '@/ui/ErrorState';
import { useColors } from '@/ui/theme';
import { usePageTitle } from '@/ui/usePageTitle';
import { createMainApp } from './createMainApp';
import type { Feature } from './Feature';
import { createFeatureSession, followMainApp } from './featureSession';
import { SessionNotice } from './SessionNotice';

/**
 * What all features share. Within it:
 * - `useAppStore` has the signed-in person, `hasOnlineAccess` and the requests their session;
 * - `brovikAlertAlert` shows alerts;
 * - `useBack` takes the way back, the innermost first; without one, it leads to the Services tab;
 * - `useMainApp` opens the main app's chats, wallet and tabs;
 * - `FeatureScreen` is a screen with the features' header.
 * The main app's router doesn't exist here: anything that imports it fails to build.
 */
export function FeatureFrame({ feature }: { feature: Feature }) {
  const colors = useColors();
  const [mainApp] = useState(() => createMainApp(feature));
  const [session] = useState(createFeatureSession);
  const { state, userId } = useStore(session.store);

  useBack(mainApp.showServices);
  usePageTitle(feature.name);
  useEffect(() => installNativeAlertBridge(nativeAlert), []);
  useEffect(() => followMainApp(session), [session]);

  const { Content } = feature;
  return (
    <SafeAreaProvider style={{ backgroundColor: colors.background }}>
      <StatusBar style="light" />
      <MainAppContext value={mainApp}>
        {userId !== '' && (
          <View key={userId} aria-hidden={state !== 'open'} style={styles.content}>
            <ErrorBoundary
              instead={(retry) => (
                <FeatureScreen serviceName={feature.name}>
                  <ErrorState
                    kind="failed"
                    title="This page can't be shown right now."
                    onRetry={retry}
                  />
                </FeatureScreen>
              )}
            >
              <Content />
            </ErrorBoundary>
          </View>
        )}
        {state !== 'open' && (
          // Above the content, not in its place: that would forget how far it was scrolled.
          <View style={StyleSheet.absoluteFill}>
            <SessionNotice state={state} isBrief={userId !== ''} onRetry={session.takeOver} />
          </View>
        )}
      </MainAppContext>
      <BriefNotice />
      <BrovikAlertHost />
    </SafeAreaProvider>
  );
}

const styles = StyleSheet.create({
  content: { flex: 1 },
});

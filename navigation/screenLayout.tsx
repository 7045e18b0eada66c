import { useIsFocused, usePathname } from 'expo-router';
import { type ReactElement, type ReactNode, useContext } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';

import { ErrorBoundary } from '@/ui/ErrorBoundary';
import { FailedScreen } from '@/ui/FailedScreen';
import { IsShown } from '@/ui/IsShown';
import { usePageTitle } from '@/ui/usePageTitle';
import { useLeave } from './useLeave';

function RouteScreen({ title, children }: { title?: string; children: ReactNode }) {
  const isFocused = useIsFocused();
  return (
    <IsShown value={useContext(IsShown) && isFocused}>
      <PageTitle title={title} />
      <View style={[styles.screen, !isFocused && styles.covered]}>
        <ErrorBoundary instead={(retry) => <FailedRoute onRetry={retry} />}>
          {children}
        </ErrorBoundary>
      </View>
    </IsShown>
  );
}

interface LaidOut {
  options: { title?: string };
  children: ReactElement;
}

function FailedRoute({ onRetry }: { onRetry: () => void }) {
  const leave = useLeave();
  // From Home there is no way back.
  const isHome = usePathname() === '/';
  return <FailedScreen onBack={isHome ? undefined : leave} onRetry={onRetry} />;
}

/** For the router's stacks and tabs: `useIsSeen` then knows which screen is open. */
export const screenLayout = ({ options, children }: LaidOut) => (
  <RouteScreen title={options.title}>{children}</RouteScreen>
);

function PageTitle({ title }: { title?: string }) {
  usePageTitle(title);
  return null;
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  // Browsers would lead the keyboard into covered screens. Phones ignore it.
  covered: { visibility: 'hidden' } as ViewStyle,
});

import { useRouter } from 'expo-router';
import { type ComponentType, type ReactElement, useEffect, useState } from 'react';

import { Button } from '@/ui/Button';
import { EmptyState } from '@/ui/EmptyState';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';

/**
 * A screen whose code is loaded when it first opens, to keep the start of the app fast. In a browser
 * that takes a request, which may fail.
 */
export function lazyScreen(load: () => Promise<ComponentType>): () => ReactElement {
  let loaded: ComponentType | undefined;

  return function LazyScreen() {
    const router = useRouter();
    const [Loaded, setLoaded] = useState(() => loaded);
    const [failures, setFailures] = useState(0);
    const [attempts, setAttempts] = useState(1);

    useEffect(() => {
      if (loaded) return;
      load().then(
        (screen) => {
          loaded = screen;
          setLoaded(() => screen);
        },
        () => setFailures(attempts),
      );
    }, [attempts]);

    if (Loaded) return <Loaded />;
    if (failures < attempts) {
      return (
        <Screen scrolls={false}>
          <LoadingState />
        </Screen>
      );
    }
    const goBack = () => (router.canGoBack() ? router.back() : router.replace('/'));
    return (
      <Screen scrolls={false} header={<ScreenHeader title="No connection" onBack={goBack} />}>
        <EmptyState icon="cloud-offline-outline" title="Connect to open this page.">
          <Button label="Try again" kind="quiet" onPress={() => setAttempts(attempts + 1)} />
        </EmptyState>
      </Screen>
    );
  };
}

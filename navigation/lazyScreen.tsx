import { type ComponentType, type ReactElement, type ReactNode, useEffect, useState } from 'react';

import { ErrorState } from '@/ui/ErrorState';
import { LoadingState } from '@/ui/LoadingState';
import { Screen } from '@/ui/Screen';
import { ScreenHeader } from '@/ui/ScreenHeader';
import { openNewVersion } from './newVersion';
import { useLeave } from './useLeave';

interface FrameProps {
  hasFailed: boolean;
  children: ReactNode;
}

/**
 * A part of a screen whose code is loaded when it first shows, to keep the start of the app fast. In
 * a browser that takes a request, which may fail. The frame is around what shows until then.
 */
export function lazyPart(
  load: () => Promise<ComponentType>,
  Frame: ComponentType<FrameProps> = ({ children }) => children,
): () => ReactElement {
  let loaded: ComponentType | undefined;

  return function LazyPart() {
    const [Loaded, setLoaded] = useState(() => loaded);
    const [failures, setFailures] = useState(0);
    const [attempts, setAttempts] = useState(1);

    useEffect(() => {
      if (loaded) return;
      load().then(
        (part) => {
          loaded = part;
          setLoaded(() => part);
        },
        () => setFailures(attempts),
      );
    }, [attempts]);

    const tryAgain = () => {
      setAttempts(attempts + 1);
      openNewVersion();
    };

    if (Loaded) return <Loaded />;
    const hasFailed = failures === attempts;
    return (
      <Frame hasFailed={hasFailed}>
        {hasFailed ? (
          <ErrorState title="Connect to open this page." onRetry={tryAgain} />
        ) : (
          <LoadingState />
        )}
      </Frame>
    );
  };
}

function ScreenFrame({ hasFailed, children }: FrameProps) {
  const leave = useLeave();
  return (
    <Screen
      scrolls={false}
      header={hasFailed && <ScreenHeader title="No connection" onBack={leave} />}
    >
      {children}
    </Screen>
  );
}

/** The same for a whole screen. */
export const lazyScreen = (load: () => Promise<ComponentType>) => lazyPart(load, ScreenFrame);

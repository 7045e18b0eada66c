import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';

import { brovikAlertAlert } from '@/base/alerts/alertBus';
import { openNewVersion } from './newVersion';

/**
 * Like `lazyScreen`, for a page that opens above its screen. Nothing shows until it has loaded; if
 * it can't, it closes with an alert.
 */
export function lazyPage<Props extends { onClose: () => void }>(
  load: () => Promise<ComponentType<Props>>,
) {
  let loaded: ComponentType<Props> | undefined;

  return function LazyPage(props: Props) {
    const [Loaded, setLoaded] = useState(() => loaded);
    const close = useEffectEvent(props.onClose);

    useEffect(() => {
      if (loaded) return;
      load().then(
        (page) => {
          loaded = page;
          setLoaded(() => page);
        },
        () => {
          brovikAlertAlert('No connection', 'Connect to open this page.');
          close();
          openNewVersion();
        },
      );
    }, []);

    return Loaded ? <Loaded {...props} /> : null;
  };
}

import { useEffect, useState } from 'react';

import { onReturnToForeground } from '@/platform/app/appState';
import { useAppStore } from '@/store/appStore';
import { getCachedDashboardHeaderLogo, loadDashboardHeaderLogo } from '../branding';

/**
 * The header's logo; "" for the app's own. Checks for a new one whenever the app comes to the
 * front.
 */
export function useDashboardLogo(): string {
  const sessionToken = useAppStore((state) => state.user?.apiSessionToken);
  const [logo, setLogo] = useState('');

  useEffect(() => {
    let isWanted = true;
    const show = (found: string) => {
      if (isWanted) setLogo(found);
    };
    const refreshBranding = () => loadDashboardHeaderLogo().then(show);
    void getCachedDashboardHeaderLogo().then(show).then(refreshBranding);
    const stop = onReturnToForeground(refreshBranding);
    return () => {
      isWanted = false;
      stop();
    };
  }, [sessionToken]);

  return logo;
}

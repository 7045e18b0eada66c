import { useSyncExternalStore } from 'react';

import { isAppStoreLoaded, onAppStoreLoaded } from '@/store/appStore';

/** A feature has a copy of the app's store, which knows nobody until it has loaded. */
export const useIsStoreLoaded = (): boolean =>
  useSyncExternalStore(onAppStoreLoaded, isAppStoreLoaded);

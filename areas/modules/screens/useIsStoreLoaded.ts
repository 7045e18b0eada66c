import { useSyncExternalStore } from 'react';

import { isAppStoreLoaded, onAppStoreLoaded } from '@/store/appStore';

/** Modules have a copy of the app's store, which is empty until it has loaded. */
export const useIsStoreLoaded = (): boolean =>
  useSyncExternalStore(onAppStoreLoaded, isAppStoreLoaded);

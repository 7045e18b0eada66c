/*
 * Gives a screen the registry's records as state. One effect copies them whenever the registry
 * notifies, the other loads them each time the screen comes into view.
 */
import { useEffect, useState } from 'react';

import type { ModuleRegistryRecord } from '../moduleRecord';
import {
  getOrvantaModuleRegistryRecords,
  initialiseOrvantaModuleRegistry,
  subscribeOrvantaModuleRegistry,
} from '../moduleRegistry';

/** Follows all modules, and checks them whenever the screen comes into view. */
export function useModuleRecords(isInView: boolean): ModuleRegistryRecord[] {
  const [records, setRecords] = useState(getOrvantaModuleRegistryRecords);

  useEffect(
    () => subscribeOrvantaModuleRegistry(() => setRecords(getOrvantaModuleRegistryRecords())),
    [],
  );

  useEffect(() => {
    if (!isInView) return;
    // The cleanup clears this, so a load that ends after the screen has left view no longer sets
    // the records.
    let isCurrent = true;
    initialiseOrvantaModuleRegistry().then(
      (loaded) => isCurrent && setRecords(loaded),
      (error) => console.warn('[OrvantaServices] module registry init failed', error),
    );
    return () => {
      isCurrent = false;
    };
  }, [isInView]);

  return records;
}

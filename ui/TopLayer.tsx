import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useId,
  useSyncExternalStore,
} from 'react';

/** What stays above all screens and overlays, also above those that open later. */
export const TopLayer = createContext<ReactNode>(null);

/** The ids of the places where the layer can show: the screens, then each open overlay. */
const places: string[] = [];
const listeners = new Set<() => void>();

function tell(): void {
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/**
 * Shows the top layer while no newer overlay does. Phones draw each overlay in a window of its own,
 * so nothing outside of the newest one could be above it.
 */
export function TopLayerPlace() {
  const layer = useContext(TopLayer);
  const id = useId();
  useEffect(() => {
    places.push(id);
    tell();
    return () => {
      places.splice(places.indexOf(id), 1);
      tell();
    };
  }, [id]);
  const isOnTop = useSyncExternalStore(subscribe, () => places.at(-1) === id);
  return isOnTop && layer;
}

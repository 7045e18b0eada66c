import type { FeatureBridge } from '@/platform/modules/featureBridge.types';

/** Routes of the main app that a module may open. */
export const CORE_ROUTES = Object.freeze({
  dashboard: '/(tabs)',
  comms: '/(tabs)/comms',
  calls: '/(tabs)/calls',
  services: '/(tabs)/services',
  settings: '/(tabs)/settings',
  messages: '/(tabs)/messages',
  cofra: '/(tabs)/services',
});

export type CoreTarget = keyof typeof CORE_ROUTES;

export function normalizeCoreTarget(target: unknown): CoreTarget {
  const name = String(target ?? '')
    .trim()
    .toLowerCase();
  return Object.hasOwn(CORE_ROUTES, name) ? (name as CoreTarget) : 'services';
}

/** Called by a module: leaves it for a route of the main app. */
export async function openCoreRoute(
  bridge: FeatureBridge | null,
  target: unknown,
  payload: unknown = {},
): Promise<unknown> {
  if (!bridge?.openBaseRoute) throw new Error('Orvanta OS navigation bridge unavailable');
  return bridge.openBaseRoute(normalizeCoreTarget(target), JSON.stringify(payload ?? {}));
}

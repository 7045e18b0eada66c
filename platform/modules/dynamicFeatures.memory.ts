import type { DynamicFeatures } from './dynamicFeatures.types';

const listeners: ((event: unknown) => void)[] = [];

/** A build without any of it, until a unit test adds what it needs. */
export const dynamicFeatures: DynamicFeatures = {};

export function onDynamicFeatureState(listener: (event: unknown) => void): void {
  listeners.push(listener);
}

export function reportFeatureState(event: unknown): void {
  for (const listener of listeners) listener(event);
}

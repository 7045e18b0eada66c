/*
 * Holds the fixed catalogue of service modules and decides which of them this build may show. The
 * release lane is worked out once, when the code loads, and the visibility check and the assertion
 * both rest on it. Callers look a module up by id, then ask whether it is visible or let the
 * assertion throw.
 */
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';

export interface ServiceModuleDefinition {
  /** Also the key in the registry. */
  readonly id: string;
  readonly name: string;
  readonly subtitle: string;
  readonly description: string;
  readonly icon: string;
  /** The version in this build of the app. */
  readonly version: string;
  readonly versionCode: number;
  readonly delivery: 'on-demand';
  /** The module's name in Google Play. */
  readonly playFeatureName: string;
  readonly searchTerms: readonly string[];
  /** Hidden and refused in production. */
  readonly developmentOnly?: boolean;
  /** In production, modules that are being built can't be installed. */
  readonly implementationStatus: 'available' | 'building';
}

/**
 * `Object.freeze` is shallow, so the list, each module and each list of search terms are frozen
 * separately.
 */
export const ORVANTA_SERVICE_MODULES: readonly ServiceModuleDefinition[] = Object.freeze([
  Object.freeze<ServiceModuleDefinition>({
    id: 'brovik-manager',
    name: 'BM',
    subtitle: 'Brovik Manager',
    description:
      'Tailoring business management for clients, measurements, orders, production, catalogues and connected services.',
    icon: '✂️',
    version: '0.1.32',
    versionCode: 132,
    delivery: 'on-demand',
    playFeatureName: 'brovikmanager',
    searchTerms: Object.freeze([
      'brovik manager',
      'brovik',
      'manager',
      'tailoring',
      'tailor',
      'erp',
    ]),
    implementationStatus: 'available',
  }),
  Object.freeze<ServiceModuleDefinition>({
    id: 'kelbo',
    name: 'Kelbo',
    subtitle: 'Orvanta Business Network',
    description:
      'Discover verified businesses, manage trusted work, and grow your business through Orvanta.',
    icon: '◈',
    version: '0.1.1',
    versionCode: 2,
    delivery: 'on-demand',
    playFeatureName: 'kelbo',
    searchTerms: Object.freeze([
      'kelbo',
      'business network',
      'businesses',
      'discover',
      'my work',
      'my business',
    ]),
    developmentOnly: false,
    implementationStatus: 'available',
  }),
]);

type ReleaseLane = 'production' | 'staging' | 'development';

/**
 * The production flag wins over the setting. Otherwise " Staging " gives 'staging', while a
 * missing or unknown value gives 'development'. Expo fills in `EXPO_PUBLIC_` variables by their
 * literal name, so keep the dotted access.
 */
function chooseReleaseLane(): ReleaseLane {
  if (IS_ORVANTA_PRODUCTION) return 'production';
  const setting = process.env.EXPO_PUBLIC_RELEASE_LANE?.trim().toLowerCase();
  return setting === 'staging' ? 'staging' : 'development';
}

export const ORVANTA_RELEASE_LANE = chooseReleaseLane();

export const isOrvantaProduction = (): boolean => ORVANTA_RELEASE_LANE === 'production';

/**
 * Null for an unknown id, such as one that was stored by a build with other modules.
 */
export const getOrvantaServiceModuleDefinition = (id: string): ServiceModuleDefinition | null =>
  ORVANTA_SERVICE_MODULES.find((module) => module.id === id) ?? null;

/**
 * An empty Play name also falls back to the id, which `??` would not do.
 */
export const featureNameOf = (module: ServiceModuleDefinition): string =>
  module.playFeatureName || module.id;

/**
 * Hidden only if both hold: a production build and `developmentOnly` set to true. Left out or
 * false, the module shows in each lane.
 */
export const isOrvantaModuleVisible = (module: ServiceModuleDefinition): boolean =>
  !(isOrvantaProduction() && module.developmentOnly);

export function assertOrvantaModuleAvailable(module: ServiceModuleDefinition): void {
  if (!isOrvantaModuleVisible(module)) {
    throw new Error(`${module.name} is not available in the Production release.`);
  }
}

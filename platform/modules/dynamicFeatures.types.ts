/**
 * Google Play's delivery of features that are installed after the app. A build may lack any part
 * of it, and nothing it says has been checked.
 */
export interface DynamicFeatures {
  /** True when the installed package already holds every feature. */
  isStandaloneApk?(): Promise<unknown>;
  getModuleSnapshot?(featureName: string): Promise<unknown>;
  /** The state alone, from builds without snapshots. */
  getModuleState?(featureName: string): Promise<unknown>;
  requestInstall?(featureName: string): Promise<unknown>;
  cancelInstall?(sessionId: number): Promise<unknown>;
  requestRemoval?(featureName: string): Promise<unknown>;
  openModule?(featureName: string): Promise<unknown>;
}

/**
 * Google Play's installer for modules, which it calls features. Older builds may lack functions,
 * and the results are unchecked.
 */
export interface DynamicFeatures {
  /** True if the installed package contains every module. */
  isStandaloneApk?(): Promise<unknown>;
  getModuleSnapshot?(featureName: string): Promise<unknown>;
  /** For builds without snapshots. */
  getModuleState?(featureName: string): Promise<unknown>;
  requestInstall?(featureName: string): Promise<unknown>;
  cancelInstall?(sessionId: number): Promise<unknown>;
  requestRemoval?(featureName: string): Promise<unknown>;
  openModule?(featureName: string): Promise<unknown>;
}

/** About the installed app and the device. Unknown values are null. */
export interface ApplicationInfo {
  applicationId: string | null;
  version: string | null;
  build: string | null;
  isTablet: boolean;
  deviceName: string | null;
  manufacturer: string | null;
  modelName: string | null;
  modelId: string | null;
  osVersion: string | null;
  /** Android's number for its version. */
  apiLevel: number | null;
  /** Android's id for this install. May reject. */
  readInstallationId(): Promise<string | null>;
}

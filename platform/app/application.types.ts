/** What the installed app and the device say about themselves. Missing values are null. */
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
  /** Names this install to Android. Rejects where the platform can't tell. */
  readInstallationId(): Promise<string | null>;
}

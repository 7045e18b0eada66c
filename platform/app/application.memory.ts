import type { ApplicationInfo } from './application.types';

/** Stands in for the device in unit tests, which may change it. */
export const application: ApplicationInfo = {
  applicationId: null,
  version: '1.0.0',
  build: '1',
  isTablet: false,
  deviceName: 'Test phone',
  manufacturer: 'Maker',
  modelName: 'Model',
  modelId: 'M1',
  osVersion: '14',
  apiLevel: 34,
  readInstallationId: async () => 'android-id',
};

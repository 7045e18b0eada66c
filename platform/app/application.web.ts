import Constants from 'expo-constants';

import type { ApplicationInfo } from './application.types';

/** A browser has no installed application: the build's own setting then says which environment runs. */
export const application: ApplicationInfo = {
  applicationId: null,
  version: Constants.expoConfig?.version ?? null,
  build: null,
  isTablet: false,
  deviceName: 'Browser',
  manufacturer: null,
  modelName: null,
  modelId: null,
  osVersion: null,
  apiLevel: null,
  readInstallationId: async () => null,
};

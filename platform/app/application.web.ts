import Constants from 'expo-constants';

import type { ApplicationInfo } from './application.types';

/** A browser has no application id: the build's setting chooses the environment. */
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

/*
 * Reads what Android and Expo know of the app and device once, when the module loads; only the
 * installation id is fetched at each call.
 */
import * as Application from 'expo-application';
import Constants from 'expo-constants';
import * as Device from 'expo-device';

import type { ApplicationInfo } from './application.types';

export const application: ApplicationInfo = {
  applicationId: Application.applicationId,
  version: Application.nativeApplicationVersion || Constants.expoConfig?.version || null,
  build: Application.nativeBuildVersion,
  isTablet: Device.deviceType === Device.DeviceType.TABLET,
  deviceName: Device.deviceName,
  manufacturer: Device.manufacturer,
  modelName: Device.modelName,
  modelId: Device.modelId,
  osVersion: Device.osVersion,
  apiLevel: Device.platformApiLevel,
  // Being async, this turns an error thrown by getAndroidId into a rejection.
  readInstallationId: async () => Application.getAndroidId(),
};

import { array, constant, nullish, optional, string } from 'decoders';

import { apiPath } from './api';
import { text } from './values';

/** What the deletion of the account would end, such as "2 orders that you are working on". */
export const openAffairs = apiPath('GET /push/account/open-affairs', {
  reply: { affairs: array(string) },
});

export const deleteAccount = apiPath('POST /push/account/delete', {
  request: { confirm: constant(true) },
});

/** What phones say about themselves. */
export const device = {
  deviceId: string,
  platform: optional(text),
  deviceClass: optional(text),
  platformInstallationId: nullish(string),
  deviceName: nullish(string),
  manufacturer: nullish(string),
  model: nullish(string),
  osVersion: nullish(string),
  appVersion: nullish(string),
  appBuild: nullish(string),
};

/** Tells where the pushes for this phone arrive. */
export const registerPushToken = apiPath('POST /push/device/fcm-token', {
  request: { ...device, token: string },
});

export const endServerSession = apiPath('POST /auth/logout', { deadline: 5000 });

import { Refusal } from '../area';
import type { Fields } from '../fields';
import type { ApiRequest } from '../request';

/** What phones say about themselves besides their id. */
const contextFields = [
  'platform',
  'deviceClass',
  'platformInstallationId',
  'deviceName',
  'manufacturer',
  'model',
  'osVersion',
  'appVersion',
  'appBuild',
];

/** The phone that sent the request. Without a device id it is refused. */
export function deviceOf({ fields, text }: ApiRequest): { deviceId: string; context: Fields } {
  const deviceId = text('deviceId');
  if (!deviceId) throw new Refusal(400, 'no_device', 'This phone could not be recognised.');
  const known = contextFields.filter((name) => fields[name] != null);
  return { deviceId, context: Object.fromEntries(known.map((name) => [name, fields[name]])) };
}

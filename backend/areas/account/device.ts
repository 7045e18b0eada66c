import { device } from '../../../contract/account';
import type { ValueOf } from '../../../contract/api';
import { Refusal } from '../area';

export interface Device {
  deviceId: string;
  /** What the phone says about itself besides its id. */
  context: object;
}

/** The phone that sent the request. Without an id it is refused. */
export function deviceOf(request: ValueOf<typeof device>): Device {
  const { deviceId, ...described } = device;
  if (!request.deviceId.trim()) {
    throw new Refusal(400, 'no_device', 'This phone could not be recognised.');
  }
  const names = Object.keys(described) as (keyof typeof described)[];
  const known = names.filter((name) => request[name] != null);
  return {
    deviceId: request.deviceId.trim(),
    context: Object.fromEntries(known.map((name) => [name, request[name]])),
  };
}

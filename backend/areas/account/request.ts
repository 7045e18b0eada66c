import type { Context } from 'hono';

import { Refusal } from '../area';
import { type Fields, isFields, textOf } from '../fields';

/** What a phone says about itself, beside its id. */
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

export interface AuthRequest {
  fields: Fields;
  text: (name: string) => string;
  /** Refuses a request from a phone that doesn't name itself. */
  device: () => { deviceId: string; context: Fields };
}

export async function readAuthRequest(context: Context): Promise<AuthRequest> {
  const body: unknown = await context.req.json().catch(() => null);
  if (!isFields(body)) throw new Refusal(400, 'bad_request', 'The request could not be read.');
  const text = (name: string) => textOf(body[name]);
  return {
    fields: body,
    text,
    device() {
      const deviceId = text('deviceId');
      if (!deviceId) throw new Refusal(400, 'no_device', 'This phone could not be recognised.');
      const known = contextFields.filter((name) => body[name] != null);
      return { deviceId, context: Object.fromEntries(known.map((name) => [name, body[name]])) };
    },
  };
}

/** The account key has rules of its own, which both sides have to know. */
export function requireKeyProtocol({ fields }: AuthRequest): void {
  if (fields.makProtocolVersion !== 1) {
    throw new Refusal(400, 'old_protocol', 'Update Orvanta to go on.');
  }
}

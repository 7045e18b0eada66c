import type { Fields } from '../fields';
import { askApi } from '../session/askApi';
import { sessionToken } from '../session/headers';

export interface ServiceReply {
  /** Both the status and the reply's own `ok` have to say so. */
  isSuccess: boolean;
  status: number;
  /** Empty where the answer wasn't JSON. */
  reply: Fields;
}

/** Asks the API service as the signed-in person; with a body it posts. Rejects without an answer. */
export async function askService(
  path: string,
  request: { body?: object; deadline?: number } = {},
): Promise<ServiceReply> {
  const { isOk, status, fields } = await askApi(path, { ...request, token: sessionToken() });
  return { isSuccess: isOk && fields?.ok === true, status, reply: fields ?? {} };
}

import { isConnectionError } from '@/base/alerts/userFacingError';
import { PlainFailure } from '@/base/failure';
import { textOf } from '@/base/fields';
import { IS_ORVANTA_PRODUCTION } from '@/config/environment';
import type { ApiPath } from '@/contract/api';
import type { KelboActingContext, KelboAction } from '@/contract/kelbo/paths';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { sessionToken } from '@/server/sessionToken';

export type { KelboActingContext } from '@/contract/kelbo/paths';

/** Whether people can choose in which capacity they act. Without it there is no acting context. */
export const KELBO_ACTING_CAPACITY_ENABLED = !IS_ORVANTA_PRODUCTION;
/** Whether businesses are registered section by section, instead of with a short form. */
export const KELBO_REGISTRATION_ENABLED = !IS_ORVANTA_PRODUCTION;

/**
 * The person may not do this in the capacity in which they act. What was shown under it has to go;
 * the workspace's `run` sees to that. The message may be empty.
 */
export class KelboCapacityDenied extends PlainFailure {
  readonly status = 403;
}

const unavailable = 'Kelbo service is temporarily unavailable. Retry.';

/** The status tells whether another try can help. */
const refusal = (message: string, status: number) =>
  Object.assign(new PlainFailure(message), { status });

function failureIn({ status, code, fields }: ServerRefusal): Error {
  const words = textOf(fields.error);
  if (status === 401) {
    return refusal('Your Orvanta session has expired. Sign in to Orvanta OS.', status);
  }
  if (status === 403 && code === 'acting-capacity-forbidden') return new KelboCapacityDenied(words);
  if (status === 403) {
    return refusal('This action needs additional business permission.', status);
  }
  return refusal((status < 500 && words) || unavailable, status);
}

/** Asks a path of `contract/kelbo/`. What it throws can be shown. */
export async function kelboRequest<Request extends object, Reply>(
  path: ApiPath<Request, Reply>,
  request: Request,
): Promise<Reply> {
  if (!path.isAnonymous && !sessionToken()) {
    throw new PlainFailure('Please sign in to Orvanta OS to access your Kelbo records.');
  }
  try {
    return await ask<object, Reply>(path, request);
  } catch (error) {
    if (error instanceof ServerRefusal) throw failureIn(error);
    if (isConnectionError(error)) {
      throw new PlainFailure('Kelbo could not connect. Check your internet connection and retry.');
    }
    throw error;
  }
}

/** Does something in the capacity in which the person acts. */
export const actInKelboCapacity = <Request extends object, Reply>(
  context: KelboActingContext,
  action: KelboAction<Request, Reply>,
  ...[request]: object extends Request ? [request?: Request] : [request: Request]
): Promise<Reply> => kelboRequest(action, { ...context, ...request } as typeof context & Request);

/** For what people only do for themselves, whatever the workspace acts as. */
export const asOneself: KelboActingContext = { capacity: 'personal' };

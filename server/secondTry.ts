import { isTransientNetworkError } from './requestErrors';

/**
 * Sends a request again if its answer was lost. Only for what the server does once, however often it is
 * asked.
 */
export async function withSecondTry<Result>(send: () => Promise<Result>): Promise<Result> {
  try {
    return await send();
  } catch (error) {
    if (!isTransientNetworkError(error)) throw error;
    return send();
  }
}

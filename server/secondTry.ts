import { isTransientNetworkError } from './requestErrors';

/** What two tries have failed with. */
const givenUp = new WeakSet<object>();

/**
 * Sends a request again if its answer was lost. Only for what the server does once, however often it is
 * asked. One within another makes no third try.
 */
export async function withSecondTry<Result>(send: () => Promise<Result>): Promise<Result> {
  try {
    return await send();
  } catch (error) {
    if (!isTransientNetworkError(error) || givenUp.has(Object(error))) throw error;
  }
  try {
    return await send();
  } catch (error) {
    givenUp.add(Object(error));
    throw error;
  }
}

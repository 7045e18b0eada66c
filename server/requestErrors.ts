import { type Fields, fieldsOf } from '@/base/fields';

/** The server refused the request. The message is for people. */
export class ServerRefusal extends Error {
  constructor(
    message: string,
    readonly code: string,
    /** Of HTTP; 401 says that the session has ended. */
    readonly status = 0,
    /** All that the server said. */
    readonly fields: Fields = {},
  ) {
    super(message);
  }

  /** Without "Error:", which marks what isn't for people. */
  override toString(): string {
    return this.message;
  }
}

const networkWords =
  /network|fetch|timeout|timed out|offline|socket|connection|connect|unreachable|abort/i;
/** A gateway that finds no server behind it. An upload's error has the status in brackets. */
const gatewayWords = /bad gateway|service (temporarily )?unavailable|\(50[234]\)/i;

/** Whether trying again later may help. A message that failed so waits; any other has failed. */
export function isTransientNetworkError(error: unknown): boolean {
  const { message, status } = fieldsOf(error);
  const words = String(message || error);
  const isGateway = typeof status === 'number' && status >= 502 && status <= 504;
  return isGateway || networkWords.test(words) || gatewayWords.test(words);
}

/** The database's codes for its own troubles. */
const faultCodes = /^(08|40|53|57|58|XX|PGRST0)/;

/** The server has failed, rather than refused. It may fail again each time. */
export function isServerFault(error: unknown): boolean {
  const { code } = fieldsOf(error);
  // An error page says nothing but its text.
  const isAnswer = !(error instanceof Error) || error instanceof ServerRefusal;
  return isAnswer && (!code || faultCodes.test(String(code)));
}

/** The server refused the request, rather than failing. */
export const isRefused = (error: unknown): boolean => fieldsOf(error).code === '42501';

/** What an error says, whatever was thrown. */
export const reasonOf = (error: unknown): string => String(fieldsOf(error).message || error || '');

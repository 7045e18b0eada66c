type RefusalStatus = 400 | 401 | 403 | 404 | 409 | 410 | 413 | 422 | 429;

/**
 * Throw it in a route: the app gets `{ ok: false, code, error, …details }`, and may show the error.
 */
export class Refusal extends Error {
  constructor(
    readonly status: RefusalStatus,
    readonly code: string,
    message: string,
    readonly details: object = {},
  ) {
    super(message);
  }
}

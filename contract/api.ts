/**
 * A path of the API. App and server use the same constant, so the compiler finds fields that only
 * one of them knows.
 */
export interface ApiPath<Request extends object, Reply extends object> {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** For the media API, which looks after uploaded files and has an address of its own. */
  service?: 'media';
  /** Below `/api`. Parts such as `:id` are filled from the request's field of that name. */
  path: string;
  /** For types only. */
  types?: (request: Request) => Reply;
}

export type RequestOf<Path> = Path extends ApiPath<infer Request, object> ? Request : never;

export const apiPath = <Request extends object = object, Reply extends object = object>(
  method: ApiPath<Request, Reply>['method'],
  path: string,
): ApiPath<Request, Reply> => ({ method, path });

/** The same for the media API. */
export const mediaPath = <Request extends object = object, Reply extends object = object>(
  method: ApiPath<Request, Reply>['method'],
  path: string,
): ApiPath<Request, Reply> => ({ method, path, service: 'media' });

/**
 * A path of the API. The app asks it and the server answers it by the same constant, so the compiler
 * finds a field that only one of them knows.
 */
export interface ApiPath<Request extends object, Reply extends object> {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE';
  /** Below `/api`. A part such as `:id` is filled with the request's field of that name. */
  path: string;
  /** For the compiler alone. */
  types?: (request: Request) => Reply;
}

export type RequestOf<Path> = Path extends ApiPath<infer Request, object> ? Request : never;

export const apiPath = <Request extends object = object, Reply extends object = object>(
  method: ApiPath<Request, Reply>['method'],
  path: string,
): ApiPath<Request, Reply> => ({ method, path });

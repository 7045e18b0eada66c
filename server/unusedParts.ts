/**
 * Builds take this in place of parts of the client library that are large and never used: see
 * `metro.config.js`. The library's own sign-in is one of them, and it extends its class.
 */
export class AuthClient {}

/**
 * All group procedures of the server, and the encrypted keys of every conversation. The server
 * checks the rights; its errors reach the caller unchanged.
 */
export * from './groups';
export * from './history';
export * from './keys';
export { validateOvUserId } from './memberIds';
export * from './members';
export * from './messages';
export type * from './records';
export * from './seclusions';

/**
 * The client of the group service: groups, their members, messages, history and private
 * discussions, and the sealed keys of every conversation. The service decides each right, and its
 * refusals reach the caller as they come.
 */
export * from './groups';
export * from './history';
export * from './keys';
export { validateOvUserId } from './memberIds';
export * from './members';
export * from './messages';
export type * from './records';
export * from './seclusions';

/** The key of the open conversation, which gets no notifications meanwhile. */
export const chatOnScreen: { __ORVANTA_ACTIVE_CHAT__: string | null } = {
  __ORVANTA_ACTIVE_CHAT__: null,
};

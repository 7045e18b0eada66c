/** Where calls will show above all screens. The order is that in which they lie upon each other. */
export const GlobalIncomingCallModal = () => null;
export const GlobalCallWaitingBanner = () => null;
export const GlobalFullScreenCallOverlay = () => null;
export const GlobalActiveCallMiniOverlay = () => null;
export const GlobalLockedCallOverlay = () => null;

/** Where the phone will watch for calls that come in. */
export const useIncomingCalls = () => {};

/** Keeps text readable on any video. */
export const glass = 'rgba(8,15,30,0.88)';

/** A condition, and what to say if it holds. */
export type Notice = [holds: boolean, text: string];

/** Only one notice shows at a time, and the later ones matter more. */
export const lastNotice = (notices: Notice[]): string | undefined =>
  notices.findLast(([holds]) => holds)?.[1];

export const isHot = (thermalStatus: string): boolean =>
  ['severe', 'critical', 'emergency', 'shutdown'].includes(thermalStatus);

export const isWeak = (quality: string): boolean => quality === 'poor' || quality === 'lost';

/** Unknown values say nothing about a change. */
export const hasChanged = (before: string, now: string): boolean =>
  before !== '' && now !== '' && before !== now;

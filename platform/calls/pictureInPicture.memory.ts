import type { PictureInPicture } from './pictureInPicture.types';

const handlers = new Set<(isAppInside: boolean) => void>();

/** A phone that opens the window, until a unit test changes that. */
export const pictureInPicture: PictureInPicture = {
  holdsApp: true,
  setCall() {},
  open: async () => true,
  isAppInside: async () => undefined,
  onChange(handler) {
    handlers.add(handler);
    return () => handlers.delete(handler);
  },
};

export function moveAppIntoWindow(isInside: boolean): void {
  for (const handler of handlers) handler(isInside);
}

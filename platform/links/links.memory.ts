import type { Links } from './links.types';

const handlers = new Set<(link: string) => void>();

export const links: Links = {
  readOpening: async () => null,
  onOpen(handler) {
    handlers.add(handler);
    return () => handlers.delete(handler);
  },
};

/** Opens a link on a unit test's phone. */
export const openLink = (link: string): void => handlers.forEach((handler) => handler(link));

import { followPictures } from './artwork';
import { recoverSessionOnForeground } from './editing';
import type { Studio } from './studio';

/** Keeps up with the open card. Returns how to stop that. */
export function followStudio(studio: Studio): () => void {
  const ends = [followPictures(studio), recoverSessionOnForeground(studio)];
  return () => {
    for (const end of ends) end();
  };
}

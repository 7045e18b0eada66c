import { onReturnToForeground } from '@/platform/app/appState';
import { followPictures } from './artwork';
import { recoverSession } from './editing';
import type { Studio } from './studio';

/** Keeps up with the open card. Returns how to stop that. */
export function followStudio(studio: Studio): () => void {
  const ends = [
    studio.cards.open(),
    followPictures(studio),
    onReturnToForeground(() => recoverSession(studio)),
    studio.tasks.close,
  ];
  return () => {
    for (const end of ends) end();
  };
}

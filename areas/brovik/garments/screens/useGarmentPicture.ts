import type { Wish } from '../../records/work/wish';
import { useShownPicture } from '../../workspace/screens/useShownPicture';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { library } from '../library';

type WishedGarment = Pick<Wish, 'globalGarmentId' | 'garmentImage'>;

/**
 * Returns what to draw for the garment of a record: a picture on our server, or what the library has, which
 * may be elsewhere.
 */
export function useGarmentPicture(): (wish: WishedGarment) => string {
  const garments = useSlice(library, (now) => now.garments);
  const shownPicture = useShownPicture();
  return ({ globalGarmentId, garmentImage }) =>
    garmentImage
      ? shownPicture(garmentImage)
      : (garments.find(({ id }) => id === globalGarmentId)?.imageUri ?? '');
}

import { receivedPictures, shownPicture } from '../telling/receivedPictures';
import { useSlice } from './useWorkspace';

/** Returns what to draw for the address of a record's picture: this phone's copy, if it has one. */
export function useShownPicture(): (address: string) => string {
  const received = useSlice(receivedPictures, (now) => now);
  return (address) => shownPicture(received, address);
}

import { storedText } from '@/base/storage/storedKey';

/** The last tap on a notification that was followed. */
export const followedTapKey = storedText('orvanta:notifications:followed-tap', 'phone');

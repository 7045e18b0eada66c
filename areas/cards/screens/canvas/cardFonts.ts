/*
 * Loads the card fonts and lets drawings know when they can be used. `loadCardFonts` writes its
 * outcome to a small store outside React, and `useCardFonts` subscribes to it, so a card mounted
 * before loading ends is rendered again afterwards.
 */
import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

import { singleFlight } from '@/base/async';
import { loadFontFiles } from '@/platform/drawing/fontFiles';
import { errorText } from '../../studio/studio';

/** The files of the card fonts by their names on the phone. They lie with their licences. */
const BCG_BUNDLED_FONT_ASSETS = {
  BCG_Caveat: require('@/assets/card-fonts/handwriting-regular.ttf'),
  BCG_Caveat_Bold: require('@/assets/card-fonts/handwriting-bold.ttf'),
  BCG_GreatVibes: require('@expo-google-fonts/great-vibes/400Regular/GreatVibes_400Regular.ttf'),
  BCG_Pacifico: require('@/assets/card-fonts/script-regular.ttf'),
  BCG_PlayfairDisplaySC: require('@/assets/card-fonts/display-regular.ttf'),
  BCG_PlayfairDisplaySC_Bold: require('@/assets/card-fonts/display-bold.ttf'),
  BCG_Share: require('@/assets/card-fonts/sans-serif-regular.ttf'),
  BCG_Share_Bold: require('@/assets/card-fonts/sans-serif-bold.ttf'),
  BCG_Oswald: require('@/assets/card-fonts/condensed-regular.ttf'),
  BCG_Oswald_Bold: require('@/assets/card-fonts/condensed-bold.ttf'),
  BCG_RobotoMono: require('@/assets/card-fonts/monospaced-regular.ttf'),
  BCG_RobotoMono_Bold: require('@/assets/card-fonts/monospaced-bold.ttf'),
};

interface FontState {
  isLoaded: boolean;
  /**
   * Text of the last failure, emptied by a success.
   */
  error: string;
}

/**
 * One store for the whole module, so each canvas sees the same state whoever started the loading.
 */
const store = createStore<FontState>(() => ({ isLoaded: false, error: '' }));

/** Registers the card fonts once; cards that show already are drawn anew with them. */
export const loadCardFonts = singleFlight(async () => {
  // After a failure `isLoaded` is still false, so a later call tries again. Failures of loading
  // end up in the store and don't reject, so callers learn of them from `error`.
  if (store.getState().isLoaded) return;
  await loadFontFiles(BCG_BUNDLED_FONT_ASSETS).then(
    () => store.setState({ isLoaded: true, error: '' }),
    (error) => store.setState({ error: errorText(error) }),
  );
});

export const useCardFonts = (): FontState => useStore(store);

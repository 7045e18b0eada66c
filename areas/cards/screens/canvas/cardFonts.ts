import { useStore } from 'zustand';
import { createStore } from 'zustand/vanilla';

import { singleFlight } from '@/base/async';
import { loadFontFiles } from '@/platform/drawing/fontFiles';
import { errorText } from '../../studio/studio';

/** The files of the card fonts by their names on the phone. They lie with their licences. */
const BCG_BUNDLED_FONT_ASSETS = {
  BCG_Caveat: require('@expo-google-fonts/caveat/400Regular/Caveat_400Regular.ttf'),
  BCG_Caveat_Bold: require('@expo-google-fonts/caveat/700Bold/Caveat_700Bold.ttf'),
  BCG_GreatVibes: require('@expo-google-fonts/great-vibes/400Regular/GreatVibes_400Regular.ttf'),
  BCG_Pacifico: require('@expo-google-fonts/pacifico/400Regular/Pacifico_400Regular.ttf'),
  BCG_PlayfairDisplaySC: require('@expo-google-fonts/playfair-display-sc/400Regular/PlayfairDisplaySC_400Regular.ttf'),
  BCG_PlayfairDisplaySC_Bold: require('@expo-google-fonts/playfair-display-sc/700Bold/PlayfairDisplaySC_700Bold.ttf'),
  BCG_Share: require('@expo-google-fonts/share/Share_400Regular.ttf'),
  BCG_Share_Bold: require('@expo-google-fonts/share/Share_700Bold.ttf'),
  BCG_Oswald: require('@expo-google-fonts/oswald/400Regular/Oswald_400Regular.ttf'),
  BCG_Oswald_Bold: require('@expo-google-fonts/oswald/700Bold/Oswald_700Bold.ttf'),
  BCG_RobotoMono: require('@expo-google-fonts/roboto-mono/400Regular/RobotoMono_400Regular.ttf'),
  BCG_RobotoMono_Bold: require('@expo-google-fonts/roboto-mono/700Bold/RobotoMono_700Bold.ttf'),
};

interface FontState {
  isLoaded: boolean;
  error: string;
}

const store = createStore<FontState>(() => ({ isLoaded: false, error: '' }));

/** Registers the card fonts once; cards that show already are drawn anew with them. */
export const loadCardFonts = singleFlight(async () => {
  if (store.getState().isLoaded) return;
  await loadFontFiles(BCG_BUNDLED_FONT_ASSETS).then(
    () => store.setState({ isLoaded: true, error: '' }),
    (error) => store.setState({ error: errorText(error) }),
  );
});

export const useCardFonts = (): FontState => useStore(store);

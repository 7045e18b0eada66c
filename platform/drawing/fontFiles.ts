import { loadAsync } from 'expo-font';

/** Makes font files known to the device, each under a name that texts can ask for. */
export const loadFontFiles = (files: Record<string, number>): Promise<void> => loadAsync(files);

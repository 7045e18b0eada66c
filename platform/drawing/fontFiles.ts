import { loadAsync } from 'expo-font';

/** Loads font files, each under the name that texts use. */
export const loadFontFiles = (files: Record<string, number>): Promise<void> => loadAsync(files);

/// <reference types="expo/types/metro-require" />
import { loadAsync } from 'expo-font';

const assets = require.context('../../assets/fonts', false, /\.ttf$/);

/** Makes a font of the app's own known under its name. Its file is named after it: "open-sans". */
export const loadFont = (name: string, file: string): Promise<void> =>
  loadAsync({ [name]: assets<number>(`./${file}.ttf`) });

/// <reference types="expo/types/metro-require" />

const assets = require.context('../../assets', true, /\.wav$/);

/** What the bundler makes of a sound's path below the project. */
export const soundAsset = (path: string): number => assets<number>(path.replace(/^assets/, '.'));

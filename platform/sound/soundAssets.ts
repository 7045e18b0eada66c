/// <reference types="expo/types/metro-require" />

const assets = require.context('../../assets', true, /\.wav$/);

/** The bundled asset of a sound's path. */
export const soundAsset = (path: string): number => assets<number>(path.replace(/^assets/, '.'));

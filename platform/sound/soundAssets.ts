/// <reference types="expo/types/metro-require" />

const assets = require.context('../../assets', true, /\.wav$/);

/** The bundler's asset for a sound file. */
export const soundAsset = (path: string): number => assets<number>(path.replace(/^assets/, '.'));

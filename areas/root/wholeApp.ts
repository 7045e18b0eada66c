// The router comes second: it loads the screens, which count on what the first has prepared.
import './bundleEntry';

export { App } from 'expo-router/build/qualified-entry';

// Defines how `import()` loads scripts.
import 'expo';

declare global {
  /** Loads each script once. One that has failed can be tried again. */
  var __loadBundleAsync: (address: string) => Promise<void>;
}

const load = globalThis.__loadBundleAsync;
// The page names it: see metro.config.js. In development there is none.
const shared = document.querySelector<HTMLLinkElement>('link[data-later]')?.href;

if (shared) {
  // Code that runs without what it shares with others would stay broken.
  globalThis.__loadBundleAsync = async (address) => {
    await load(shared);
    await load(address);
  };
}

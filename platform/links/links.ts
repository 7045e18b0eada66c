/*
 * Passes on the link that started the app, and those that arrive while it runs.
 */
import { Linking } from 'react-native';

import type { Links } from './links.types';

export const links: Links = {
  readOpening: () => Linking.getInitialURL(),
  onOpen(handler) {
    const subscription = Linking.addEventListener('url', ({ url }) => handler(url));
    return () => subscription.remove();
  },
};

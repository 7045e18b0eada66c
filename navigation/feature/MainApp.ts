import { createContext, useContext } from 'react';

import type { CoreTarget } from './coreNavigation';

/**
 * The main app, as a feature such as Kelbo sees it. A feature runs as a script of its own, beside the
 * main app and without its router.
 */
export interface MainApp {
  /** Closes the feature. True when the Services tab shows; the feature may live on behind it. */
  showServices(): Promise<boolean>;
  /** Opens a tab of the main app. If that fails, the feature stays open. */
  open(target: CoreTarget, payload?: object): Promise<void>;
  /** With a name also for a contact who has no conversation yet. */
  openChat(chat?: {
    contactUid?: string;
    conversationId?: string;
    name?: string;
    phone?: string;
  }): Promise<void>;
  /** Opens the wallet, at a receivable if one is given: its reference, or an object with it. */
  openWallet(receivable?: string | object): Promise<void>;
}

export const MainAppContext = createContext<MainApp | null>(null);

/** For the screens of features. */
export function useMainApp(): MainApp {
  const mainApp = useContext(MainAppContext);
  if (!mainApp) throw new Error('Only features lead back to the main app. Use the router here.');
  return mainApp;
}

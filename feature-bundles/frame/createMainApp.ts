import { BackHandler } from 'react-native';

import { openCoreRoute } from '@/navigation/feature/coreNavigation';
import type { MainApp } from '@/navigation/feature/MainApp';
import { findFeatureBridge } from '@/platform/modules/featureBridge';
import type { Feature } from './Feature';

export function createMainApp({ name, bridgeName, handOffWarning }: Feature): MainApp {
  const bridge = findFeatureBridge(bridgeName);

  const mainApp: MainApp = {
    async showServices() {
      try {
        if (bridge?.closeFeature) {
          await bridge.closeFeature();
          return true;
        }
      } catch (error) {
        console.warn(`[${name}] Services return failed`, error);
      }
      // The main app doesn't answer: at least close this screen.
      BackHandler.exitApp();
      return false;
    },
    async open(target, payload = {}) {
      try {
        await openCoreRoute(bridge, target, payload);
      } catch (error) {
        console.warn(handOffWarning, target, error);
      }
    },
    openChat: (chat = {}) => mainApp.open('messages', chat),
    openWallet: (receivable = '') =>
      mainApp.open(
        'cofra',
        typeof receivable === 'object' ? receivable : { receivableRef: receivable },
      ),
  };
  return mainApp;
}

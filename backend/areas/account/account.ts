import type { Area } from '../area';
import { accountsPanel } from './accountsPanel';
import { addDeletionRoutes } from './deletionRoutes';
import { addDeviceRoutes } from './deviceRoutes';
import { addKeyRoutes } from './keyRoutes';
import { keysPanel } from './keysPanel';
import { addNumberChangeRoutes } from './numberChangeRoutes';
import { addNumberRoutes } from './numberRoutes';
import { portraitsPanel } from './portraitsPanel';
import { privacyPolicyPage } from './privacyPolicy';
import { addRecoveryRoutes } from './recoveryRoutes';
import { addRenewalRoutes } from './renewalRoutes';
import { staffPanel } from './staffPanel';
import { telephonePanel } from './telephonePanel';
import { addUpgradeRoutes } from './upgradeRoutes';

export const account: Area = {
  addRoutes(router, backend) {
    addNumberRoutes(router, backend);
    addNumberChangeRoutes(router, backend);
    addKeyRoutes(router, backend);
    addRecoveryRoutes(router, backend);
    addUpgradeRoutes(router, backend);
    addDeviceRoutes(router, backend);
    addDeletionRoutes(router, backend);
    addRenewalRoutes(router, backend);
    router.get('/push/privacy-policy', (context) => context.html(privacyPolicyPage));
  },

  // The telephone comes first: nobody signs in without it.
  panels: [telephonePanel, accountsPanel, keysPanel, staffPanel, portraitsPanel],
};

import type { Area } from '../area';
import { accountsPanel } from './accountsPanel';
import { answerDeletion } from './deletionRoutes';
import { answerDevices } from './deviceRoutes';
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
  answerPaths(answer, backend) {
    answerDevices(answer, backend);
    answerDeletion(answer, backend);
  },

  addRoutes(router, backend) {
    addNumberRoutes(router, backend);
    addNumberChangeRoutes(router, backend);
    addKeyRoutes(router, backend);
    addRecoveryRoutes(router, backend);
    addUpgradeRoutes(router, backend);
    addRenewalRoutes(router, backend);
    router.get('/push/privacy-policy', (context) => context.html(privacyPolicyPage));
  },

  // The telephone comes first: nobody signs in without it.
  panels: [telephonePanel, accountsPanel, keysPanel, staffPanel, portraitsPanel],
};

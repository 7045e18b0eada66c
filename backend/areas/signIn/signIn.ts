import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';
import { addDeviceRoutes } from './deviceRoutes';
import { addKeyRoutes } from './keyRoutes';
import { keysPanel } from './keysPanel';
import { addNumberChangeRoutes } from './numberChangeRoutes';
import { addNumberRoutes } from './numberRoutes';
import { addRecoveryRoutes } from './recoveryRoutes';
import { staffPanel } from './staffPanel';
import { telephonePanel } from './telephonePanel';
import { addUpgradeRoutes } from './upgradeRoutes';

export const signIn: Area = {
  name: 'signIn',
  sqlFiles: sqlFiles(__dirname),

  addRoutes(router, services) {
    addNumberRoutes(router, services);
    addNumberChangeRoutes(router, services);
    addKeyRoutes(router, services);
    addRecoveryRoutes(router, services);
    addUpgradeRoutes(router, services);
    addDeviceRoutes(router, services);
  },

  panels: [telephonePanel, keysPanel, staffPanel],
};

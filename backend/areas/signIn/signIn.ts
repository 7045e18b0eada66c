/*
 * Gathers the routes for numbers, keys, recovery, upgrades and devices into one area, along with
 * its SQL files and three panels. All the route groups are added to the same router and receive
 * the same backend.
 */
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

  addRoutes(router, backend) {
    addNumberRoutes(router, backend);
    addNumberChangeRoutes(router, backend);
    addKeyRoutes(router, backend);
    addRecoveryRoutes(router, backend);
    addUpgradeRoutes(router, backend);
    addDeviceRoutes(router, backend);
  },

  panels: [telephonePanel, keysPanel, staffPanel],
};

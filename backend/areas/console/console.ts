import type { Area } from '../area';
import { addCatalogPolicyRoutes } from './catalogPolicy';
import { samplesPanel } from './samplesPanel';
import { addUserRoutes } from './userRoutes';

export const staffConsole: Area = {
  addRoutes(router, backend) {
    addUserRoutes(router, backend);
    addCatalogPolicyRoutes(router, backend);
  },
  panels: [samplesPanel],
};

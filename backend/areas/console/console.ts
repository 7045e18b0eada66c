import type { Area } from '../area';
import { answerCatalogPolicy } from './catalogPolicy';
import { samplesPanel } from './samplesPanel';
import { addUserRoutes } from './userRoutes';

export const staffConsole: Area = {
  addRoutes(router, backend) {
    addUserRoutes(router, backend);
  },
  answerPaths: answerCatalogPolicy,
  panels: [samplesPanel],
};

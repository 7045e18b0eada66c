import type { Area } from '../area';
import { officePanel } from './officePanel';
import { addVerificationRoutes } from './routes';

export const verification: Area = {
  addFunctions: addVerificationRoutes,
  panels: [officePanel],
};

import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';
import { addBrandingRoutes, brandingPanel } from './branding';

export const activity: Area = {
  name: 'activity',
  sqlFiles: sqlFiles(__dirname),
  addRoutes: addBrandingRoutes,
  panels: [brandingPanel],
};

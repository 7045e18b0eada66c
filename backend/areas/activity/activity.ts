import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';
import { addBrandingRoutes, brandingPanel } from './branding';
import { addDiagnosticsRoutes, diagnosticsPanel } from './diagnostics';
import { addUsageRoutes, usagePanel } from './usage';

export const activity: Area = {
  name: 'activity',
  sqlFiles: sqlFiles(__dirname),
  addRoutes(router, services) {
    addBrandingRoutes(router, services);
    addUsageRoutes(router, services);
    addDiagnosticsRoutes(router, services);
  },
  panels: [brandingPanel, usagePanel, diagnosticsPanel],
};

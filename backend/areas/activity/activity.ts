/*
 * Joins branding, usage and diagnostics into one area, registering their routes on one router with
 * the same backend and offering their panels to the development page.
 */
import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';
import { addBrandingRoutes, brandingPanel } from './branding';
import { addDiagnosticsRoutes, diagnosticsPanel } from './diagnostics';
import { addUsageRoutes, usagePanel } from './usage';

export const activity: Area = {
  name: 'activity',
  sqlFiles: sqlFiles(__dirname),
  addRoutes(router, backend) {
    addBrandingRoutes(router, backend);
    addUsageRoutes(router, backend);
    addDiagnosticsRoutes(router, backend);
  },
  panels: [brandingPanel, usagePanel, diagnosticsPanel],
};

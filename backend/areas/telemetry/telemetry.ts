import type { Area } from '../area';
import { addBrandingRoutes, brandingPanel } from './branding';
import { addDiagnosticsRoutes, diagnosticsPanel } from './diagnostics';
import { addUsageRoutes, usagePanel } from './usage';

export const telemetry: Area = {
  addRoutes(router, backend) {
    addBrandingRoutes(router, backend);
    addUsageRoutes(router, backend);
    addDiagnosticsRoutes(router, backend);
  },
  panels: [brandingPanel, usagePanel, diagnosticsPanel],
};

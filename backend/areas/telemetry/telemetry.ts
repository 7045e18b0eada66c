/*
 * Combines branding, usage and diagnostics into one area: two groups of answers, the branding
 * routes and three panels.
 */
import type { Area } from '../area';
import { addBrandingRoutes, brandingPanel } from './branding';
import { answerDiagnostics, diagnosticsPanel } from './diagnostics';
import { answerUsage, usagePanel } from './usage';

export const telemetry: Area = {
  answerPaths(answer, backend) {
    answerUsage(answer, backend);
    answerDiagnostics(answer, backend);
  },
  addRoutes: addBrandingRoutes,
  panels: [brandingPanel, usagePanel, diagnosticsPanel],
};

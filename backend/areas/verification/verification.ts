import { join } from 'node:path';

import type { Area } from '../area';
import { officePanel } from './officePanel';
import { addVerificationRoutes } from './routes';

export const verification: Area = {
  name: 'verification',
  sqlFiles: ['tables/220-verification-cases.sql', 'verifiedPeople.sql'].map((name) =>
    join(__dirname, name),
  ),
  addFunctions: addVerificationRoutes,
  panels: [officePanel],
};

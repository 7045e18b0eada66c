import type { WorkspaceRoom } from '../workspace/workspace.types';
import { clientBook, clientBookLoader, clientKind } from './book/clientBook';
import { clientForm } from './book/clientForm';
import { linkedBusinesses, linkedBusinessesLoader } from './book/colleagues';
import { businessHandshakes, pendingHandshakesLoader } from './handshakes/businessHandshakes';
import {
  ownMeasurements,
  ownMeasurementsLoader,
  ownMeasurementsSync,
} from './measurements/ownMeasurements';
import { measurementSetup, measurementSetupLoader, setupKind } from './measurements/setup';
import { worksheet } from './measurements/worksheet';

export const clients: WorkspaceRoom = {
  slices: [
    clientBook,
    clientForm,
    linkedBusinesses,
    businessHandshakes,
    measurementSetup,
    worksheet,
    ownMeasurements,
  ],
  jobs: [
    clientBookLoader,
    linkedBusinessesLoader,
    pendingHandshakesLoader,
    measurementSetupLoader,
    ownMeasurementsLoader,
    ownMeasurementsSync,
  ],
  unsent: [clientKind, setupKind],
};

/*
 * Gathers the screens, details, actions and sheets about clients and measurements into one object
 * for the workspace to show.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { ClientsScreen } from './book/ClientsScreen';
import { HandshakeSheet } from './book/PendingHandshakes';
import { CardActions } from './CardActions';
import { PersonDetail } from './detail/PersonDetail';
import { FindTailorScreen } from './findTailor/FindTailorScreen';
import {
  MeasurementSetupScreen,
  OwnMeasurementsScreen,
} from './measurements/MeasurementSetupScreen';
import { MeasurementsScreen } from './measurements/MeasurementsScreen';

/**
 * Businesses and individuals get different components under the same measurements key: a business
 * sees its clients' measurements, an individual their own.
 */
export const clientsScreens: RoomScreens = {
  business: { clients: ClientsScreen, measurements: MeasurementsScreen },
  individual: { measurements: OwnMeasurementsScreen, findTailor: FindTailorScreen },
  details: { clientDetail: PersonDetail },
  shopIdActions: CardActions,
  settingsPages: { measurementSetup: MeasurementSetupScreen },
  sheets: [HandshakeSheet],
};

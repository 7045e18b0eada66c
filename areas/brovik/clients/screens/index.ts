import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { ClientsScreen } from './book/ClientsScreen';
import { PersonDetail } from './detail/PersonDetail';
import {
  MeasurementSetupScreen,
  OwnMeasurementsScreen,
} from './measurements/MeasurementSetupScreen';
import { MeasurementsScreen } from './measurements/MeasurementsScreen';

export const clientsScreens: RoomScreens = {
  business: { clients: ClientsScreen, measurements: MeasurementsScreen },
  individual: { measurements: OwnMeasurementsScreen },
  details: { clientDetail: PersonDetail },
  settingsPages: { measurementSetup: MeasurementSetupScreen },
};

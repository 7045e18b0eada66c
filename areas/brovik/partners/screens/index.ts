import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { SubletScreen } from './SubletScreen';

export const partnersScreens: RoomScreens = { business: { sublet: SubletScreen } };

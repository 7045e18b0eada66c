import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { mayBeSublet, OrderSublets } from './OrderSublets';
import { SubletScreen } from './SubletScreen';

export const partnersScreens: RoomScreens = {
  business: { sublet: SubletScreen },
  orderSections: [{ place: 'sublets', isShown: mayBeSublet, Section: OrderSublets }],
};

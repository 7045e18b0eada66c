/*
 * Registers the Sublet tab for businesses and the sublets section within an order.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { OrderSublets } from './OrderSublets';
import { SubletScreen } from './SubletScreen';

export const partnersScreens: RoomScreens = {
  business: { sublet: SubletScreen },
  orderSections: [{ place: 'sublets', Section: OrderSublets }],
};

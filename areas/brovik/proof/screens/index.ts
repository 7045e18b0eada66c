import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { Handover } from './Handover';
import { Resolution } from './Resolution';

export const proofScreens: RoomScreens = {
  orderSections: [{ place: 'handover', Section: Handover }],
  clientOrderSections: [Resolution],
};

import type { RoomScreens } from '../../workspace/screens/roomScreens';

export const dealsScreens: RoomScreens = {};

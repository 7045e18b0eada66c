import type { RoomScreens } from '../../workspace/screens/roomScreens';

export const tryOnScreens: RoomScreens = {};

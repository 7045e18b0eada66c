import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { ProductionQueueScreen } from './ProductionQueueScreen';
import { StaffManagementScreen } from './StaffManagementScreen';

export const workshopScreens: RoomScreens = {
  business: { production: ProductionQueueScreen },
  settings: [
    {
      group: 'Operations',
      title: 'Staff',
      subtitle: 'Your tailors, and what each has to do',
      icon: 'people-circle-outline',
      tint: 'slate',
      page: 'staff',
    },
  ],
  settingsPages: { staff: StaffManagementScreen },
};

/*
 * Gathers the screens of the workshop into one `RoomScreens` object, by which the workspace can
 * find them. Business and individual accounts get different tabs.
 */
import type { RoomScreens } from '../../workspace/screens/roomScreens';
import { ActionBell } from './ActionBell';
import { ActionCenterScreen } from './ActionCenterScreen';
import { ClientHomeScreen } from './ClientHomeScreen';
import { DashboardScreen } from './DashboardScreen';
import { DeliveryBridgeScreen } from './DeliveryBridgeScreen';
import { InventoryScreen } from './InventoryScreen';
import { ProductionQueueScreen } from './ProductionQueueScreen';
import { ReportsScreen } from './ReportsScreen';
import { StaffManagementScreen } from './StaffManagementScreen';

/**
 * Each entry in `settings` names a `page`, and `settingsPages` holds the component under the same
 * key: `staff`, `inventory` and `delivery`. A new entry needs both, or its row has no screen to
 * lead to. `StaffManagementScreen` leaves by setting `settingsPage` back to `menu`.
 */
export const workshopScreens: RoomScreens = {
  business: {
    dashboard: DashboardScreen,
    notifications: ActionCenterScreen,
    production: ProductionQueueScreen,
    reports: ReportsScreen,
  },
  individual: { dashboard: ClientHomeScreen },
  bell: ActionBell,
  settings: [
    {
      group: 'Operations',
      title: 'Staff',
      subtitle: 'Your tailors, and what each has to do',
      icon: 'people-circle-outline',
      tint: 'slate',
      page: 'staff',
    },
    {
      group: 'Operations',
      title: 'Stock',
      subtitle: 'Fabrics and other materials in the shop',
      icon: 'cube-outline',
      tint: 'slate',
      page: 'inventory',
    },
    {
      group: 'Operations',
      title: 'Delivery',
      subtitle: 'How finished orders reach their clients',
      icon: 'bicycle-outline',
      tint: 'slate',
      page: 'delivery',
    },
  ],
  settingsPages: {
    staff: StaffManagementScreen,
    inventory: InventoryScreen,
    delivery: DeliveryBridgeScreen,
  },
};

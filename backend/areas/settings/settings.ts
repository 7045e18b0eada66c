import type { Area } from '../area';
import { officePanel } from './officePanel';
import { addStaffSecurity } from './staffSecurity';

export const settings: Area = { addFunctions: addStaffSecurity, panels: [officePanel] };

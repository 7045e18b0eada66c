import { answerActions } from '../actions';
import type { Area } from '../area';
import { backupAccount } from './backupAccount';
import { officePanel } from './officePanel';
import { staffSecurity } from './staffSecurity';

export const settings: Area = {
  addFunctions(router, backend) {
    answerActions(router, backend, 'cc-staff-security', staffSecurity);
    answerActions(router, backend, 'ov-backup-account', backupAccount);
  },
  panels: [officePanel],
};

/*
 * Joins the staff security and backup account answers with the office's panel into one area for
 * the backend.
 */
import type { Area } from '../area';
import { answerBackupAccount } from './backupAccount';
import { officePanel } from './officePanel';
import { answerStaffSecurity } from './staffSecurity';

export const settings: Area = {
  answerPaths(answer, backend) {
    answerStaffSecurity(answer, backend);
    answerBackupAccount(answer, backend);
  },
  panels: [officePanel],
};

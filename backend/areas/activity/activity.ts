import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';

export const activity: Area = {
  name: 'activity',
  sqlFiles: sqlFiles(__dirname),
};

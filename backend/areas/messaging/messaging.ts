import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';

export const messaging: Area = {
  name: 'messaging',
  sqlFiles: sqlFiles(__dirname),
};

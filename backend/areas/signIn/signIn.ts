import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';

export const signIn: Area = {
  name: 'signIn',
  sqlFiles: sqlFiles(__dirname),
};

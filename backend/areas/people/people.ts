import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';

export const people: Area = {
  name: 'people',
  sqlFiles: sqlFiles(__dirname),
};

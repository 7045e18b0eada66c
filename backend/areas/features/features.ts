/*
 * Registers an area that consists only of the `.sql` files beside it.
 */
import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';

export const features: Area = {
  name: 'features',
  sqlFiles: sqlFiles(__dirname),
};

import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';

/** Groups are conversations of messaging that people are invited to. */
export const groups: Area = { name: 'groups', sqlFiles: sqlFiles(__dirname) };

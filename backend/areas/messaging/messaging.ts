/*
 * Registers the messaging area with this folder's SQL files, its push routes and its panel.
 */
import { sqlFiles } from '../../hosted/migrations';
import type { Area } from '../area';
import { addMessagePushes } from './messagePushes';
import { messagingPanel } from './messagingPanel';

export const messaging: Area = {
  name: 'messaging',
  sqlFiles: sqlFiles(__dirname),
  addRoutes: addMessagePushes,
  panels: [messagingPanel],
};

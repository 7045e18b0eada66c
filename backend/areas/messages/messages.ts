/*
 * Joins the push answers and the conversations panel into one area.
 */
import type { Area } from '../area';
import { conversationsPanel } from './conversationsPanel';
import { answerPushes } from './messagePushes';

export const messages: Area = { answerPaths: answerPushes, panels: [conversationsPanel] };

import type { Area } from '../area';
import { conversationsPanel } from './conversationsPanel';
import { addMessagePushes } from './messagePushes';

export const messages: Area = { addRoutes: addMessagePushes, panels: [conversationsPanel] };

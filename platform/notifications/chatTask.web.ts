/*
 * Browsers get no module here, and registering a task does nothing.
 */
import type { ChatTaskHost } from './chatTask.types';

export const chatTaskHost: ChatTaskHost = { module: null, register: () => {} };

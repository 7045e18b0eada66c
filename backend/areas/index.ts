import { account } from './account/account';
import type { Area } from './area';
import { cards } from './cards/cards';
import { messages } from './messages/messages';
import { modules } from './modules/modules';
import { people } from './people/people';
import { telemetry } from './telemetry/telemetry';
import { verification } from './verification/verification';

/** What areas do beside their tables and procedures. An area without routes and panels isn't here. */
export const areas: Area[] = [account, people, messages, modules, telemetry, verification, cards];

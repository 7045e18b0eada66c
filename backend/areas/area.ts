import type { Hono } from 'hono';

import type { Database } from '../hosted/database';
import type { Realtime } from '../hosted/realtime/realtime';
import type { Files } from '../hosted/storage/files';
import type { Vault } from '../hosted/vault';
import type { RoomGrant } from '../media/roomToken';
import type { PushService } from '../outside/pushService';

/** What an area may use. */
export interface Backend {
  database: Database;
  realtime: Realtime;
  pushes: PushService;
  files: Files;
  vault: Vault;
  issueRoomToken: (grant: RoomGrant) => string;
}

/** What an area of the product has beside the `.sql` files of its folder. */
export interface Area {
  /** Paths as the app asks for them, such as `/push/message`; they are served under `/api`. */
  addRoutes?: (router: Hono, backend: Backend) => void;
  /** Functions that run beside the database, by their paths below `/functions/v1`. */
  addFunctions?: (router: Hono, backend: Backend) => void;
  /** What the development page shows of this area, and lets one do to it. */
  panels?: DevPanel[];
}

/** A list on the development page under `/dev`, which plays the outside world and its accidents. */
export interface DevPanel {
  /** Its address: `/dev/<id>/<action>`. */
  id: string;
  title: string;
  /** One sentence about what can be done here. */
  hint: string;
  rows: (backend: Backend) => Promise<DevRow[]>;
  /** Each gets the key of its row, and what was typed for an action that asks for a text. */
  actions?: Record<string, (backend: Backend, key: string, text: string) => Promise<unknown>>;
}

export interface DevRow {
  key: string;
  title: string;
  details?: string;
  /** Labels of buttons, by the name of their action. */
  actions?: Record<string, string | AskingAction>;
}

/** A button that asks for a text first. */
export interface AskingAction {
  label: string;
  asks: string;
  example: string;
}

/** The action of a panel whose rows are people: a query for the id of one. */
export const perUser = (sql: string) => (backend: Backend, userId: string) =>
  backend.database.query(sql, [userId]);

type RefusalStatus = 400 | 401 | 403 | 404 | 409 | 410 | 422 | 429;

/**
 * Thrown by an endpoint: the app gets `{ ok: false, code, error }`, with the details beside them, and
 * may show the error.
 */
export class Refusal extends Error {
  constructor(
    readonly status: RefusalStatus,
    readonly code: string,
    message: string,
    readonly details: object = {},
  ) {
    super(message);
  }
}

import type { Hono } from 'hono';

import type { MailService } from '../dev/mailService';
import type { Database } from '../hosted/database';
import type { Realtime } from '../hosted/realtime/realtime';
import type { Catalog } from '../hosted/rest/catalog';
import type { Files } from '../hosted/storage/files';
import type { Vault } from '../hosted/vault';
import type { RoomGrant } from '../media/roomToken';
import type { PushService } from '../pushes/pushService';
import type { Answer } from './answer';

export { Refusal } from './refusal';

/** What areas get to work with. */
export interface Backend {
  database: Database;
  catalog: Catalog;
  realtime: Realtime;
  pushes: PushService;
  mail: MailService;
  files: Files;
  vault: Vault;
  issueRoomToken: (grant: RoomGrant) => string;
  /** Everyone who is in a room of the media server. */
  peopleInRooms: () => RoomGrant[];
  /** Sends the words to everyone in a room of the media server. */
  transcribe: (room: string, words: string) => void;
}

/** An area of the product, besides the `.sql` files in its folder. */
export interface Area {
  answerPaths?: (answer: Answer, backend: Backend) => void;
  /** Paths such as `/push/message`, served under `/api`. */
  addRoutes?: (router: Hono, backend: Backend) => void;
  /** Served under `/functions/v1`. */
  addFunctions?: (router: Hono, backend: Backend) => void;
  /** Its lists on the development page. */
  panels?: DevPanel[];
}

/** A list on the development page `/dev`, which simulates the outside world and its accidents. */
export interface DevPanel {
  /** Its address: `/dev/<id>/<action>`. */
  id: string;
  title: string;
  hint: string;
  rows: (backend: Backend) => Promise<DevRow[]>;
  /**
   * Called with the row's key, with the text typed for it, if the action asks for one, and with the
   * server's address.
   */
  actions?: Record<
    string,
    (backend: Backend, key: string, text: string, address: string) => Promise<unknown>
  >;
  /** The file of a row that has one. */
  readFile?: (backend: Backend, key: string) => Promise<Uint8Array | undefined>;
}

export interface DevRow {
  key: string;
  title: string;
  details?: string;
  /** The name of a file that can be saved. */
  file?: string;
  /** The buttons' labels, by action. */
  actions?: Record<string, string | AskingAction | SayingAction>;
}

/** A button that asks for a text first. */
interface AskingAction {
  label: string;
  asks: string;
  example: string;
}

/** A button that says a text by itself. */
interface SayingAction {
  label: string;
  text: string;
}

/** An action for panels of people: runs the query with the person's id. */
export const perUser = (sql: string) => (backend: Backend, userId: string) =>
  backend.database.query(sql, [userId]);

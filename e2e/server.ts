import { areas } from '../backend/areas';
import { openTemporaryData } from '../backend/dataDirectory';
import { type LocalServer, startServer } from '../backend/server';

/** The product as `npm start` runs it, but with empty data that nobody keeps. */
export function startEmptyServer(): Promise<LocalServer> {
  return startServer({ areas, port: 0, data: openTemporaryData() });
}

import { areas } from '../backend/areas';
import { openTemporaryData } from '../backend/dataDirectory';
import { type LocalServer, startServer } from '../backend/server';

/** The product as with `npm start`, but with empty, temporary data. */
export async function startEmptyServer(): Promise<LocalServer> {
  return startServer({ areas, port: 0, data: await openTemporaryData() });
}

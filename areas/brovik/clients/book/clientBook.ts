import { PlainFailure } from '@/base/failure';
import { type Fields, fieldsOf } from '@/base/fields';
import { dropClientPhotos } from '../../records/people/clientPhotos';
import {
  type BrovikClient,
  type BrovikMeasurementEntry,
  changedClient,
  changesOfClient,
  deleteBrovikClient,
  findBrovikClient,
  listBrovikClients,
  upsertBrovikClient,
} from '../../records/people/clients';
import { isBusiness } from '../../workspace/frame';
import { askCurrent, loader } from '../../workspace/jobs';
import { listIn, slice } from '../../workspace/slices';
import {
  answersTo,
  removeRecord,
  saveRecord,
  waitingChange,
  withUnsent,
} from '../../workspace/unsent';
import type { UnsentKind, Workspace } from '../../workspace/workspace.types';
import { maxTries, measuredIn, mergedMeasurements } from '../measurements/merged';

/** More than any shop knows by name. */
const maxClients = 2000;

/** The business's clients, and the colleagues that it has written down itself. */
export const clientBook = slice(
  'clientBook',
  () => ({
    clients: [] as BrovikClient[],
    /** What the list shows of them, also after a look at one. */
    search: '',
    filter: 'All',
  }),
  ['clients'],
);

/**
 * Saves measurements with those that another phone has taken since these began. The server refuses them if it has
 * got others since they were put together, as two phones may send theirs at the same moment.
 */
async function saveMeasured(
  me: string,
  client: BrovikClient,
  measuredAfter: BrovikMeasurementEntry[],
): Promise<BrovikClient> {
  for (let tries = 1; ; tries += 1) {
    const stored = await findBrovikClient(me, client.id);
    // Deleted on another phone, and taken back into the book: with all that is known here.
    const saved = stored
      ? { ...client, measurements: mergedEntries(client, measuredAfter, stored) }
      : client;
    const metadata = tries < maxTries && stored && { measuredOver: stored.measurements };
    try {
      await upsertBrovikClient(me, client.id, { ...saved, metadata });
      return saved;
    } catch (error) {
      if (!metadata || fieldsOf(error).code !== 'PT409') throw error;
    }
  }
}

function mergedEntries(
  { measurements }: BrovikClient,
  measuredAfter: BrovikMeasurementEntry[],
  stored: BrovikClient,
): BrovikMeasurementEntry[] {
  const typed = measuredIn(measurements, 'cm');
  const before = measuredIn(measuredAfter, typed.unit);
  const now = measuredIn(stored.measurements, typed.unit);
  return [...mergedMeasurements(before, typed, now, 'label').entries];
}

export const clientKind: UnsentKind<BrovikClient> = {
  name: 'client',
  refusal: 'Client not saved',
  nameOf: ({ fullName }) => fullName,
  list: listIn(clientBook, 'clients'),
  changesOf: changesOfClient,
  async save({ me }, { measuredAfter, ...record }) {
    const client = record as BrovikClient;
    if (measuredAfter) {
      return saveMeasured(me, client, measuredAfter as BrovikMeasurementEntry[]);
    }
    await upsertBrovikClient(me, client.id, client);
    return client;
  },
  remove: ({ me }, id) => deleteBrovikClient(me, id),
};

const load = ({ me }: Workspace) => listBrovikClients(me, maxClients);
const changes = answersTo(clientKind);

function take(workspace: Workspace, loaded: BrovikClient[]): void {
  const before = clientBook.of(workspace).clients;
  const clients = withUnsent(workspace, clientKind, loaded);
  clientBook.change(workspace, { clients });
  dropClientPhotos(
    before.map(({ image }) => image),
    clients.map(({ image }) => image),
  );
}

export const clientBookLoader = loader({
  what: 'clients',
  inputs: (workspace) => isBusiness(workspace) && [],
  load,
  changes,
  take,
  failure: 'Your clients could not be loaded.',
  // Clients who keep the business's card enter themselves, and others are measured on another phone.
  watch: ({ me }) => ({ brovik_contacts: `tailor_uid=eq.${me}` }),
  gather: 500,
});

export const findClient = (workspace: Workspace, id: string): BrovikClient | undefined =>
  clientBook.of(workspace).clients.find((client) => client.id === id);

/** By the client's own account. Asks the server first: the client may just have entered the book. */
export async function findLinkedClient(
  workspace: Workspace,
  uid: string,
): Promise<BrovikClient | undefined> {
  take(workspace, await askCurrent(workspace, changes, load));
  return clientBook.of(workspace).clients.find(({ clientUid }) => clientUid === uid);
}

/**
 * Changes a client, or adds one, as `saveRecord` does. New measurements come with `measuredAfter`: those that
 * were there before.
 */
export async function saveClient(
  workspace: Workspace,
  id: string,
  { measuredAfter, ...changes }: Fields,
): Promise<'saved' | 'waiting'> {
  const stored = findClient(workspace, id);
  if (!stored && !changes.name) throw new PlainFailure('This client is not in your book any more.');
  const waiting = waitingChange(workspace, clientKind, id);
  // Changes that wait were made to what the server still has: the measurements before the first of them.
  const along = { measuredAfter: waiting?.measuredAfter ?? measuredAfter };
  return keepStored(
    workspace,
    saveRecord(workspace, clientKind, changedClient(stored, id, changes), { along }),
  );
}

/** Their orders stay. */
export const removeClient = (workspace: Workspace, id: string): Promise<'saved' | 'waiting'> =>
  keepStored(workspace, removeRecord(workspace, clientKind, id));

/** The server may refuse a change because another phone has made one. Then the book loads again. */
async function keepStored<Outcome>(workspace: Workspace, saving: Promise<Outcome>) {
  try {
    return await saving;
  } catch (error) {
    void workspace.refresh();
    throw error;
  }
}

import { type Fields, fieldsOf } from '@/base/fields';
import { dropClientPhotos } from '../../records/people/clientPhotos';
import {
  type BrovikClient,
  type BrovikMeasurementEntry,
  changedClient,
  deleteBrovikClient,
  findBrovikClient,
  listBrovikClients,
  upsertBrovikClient,
} from '../../records/people/clients';
import { frame } from '../../workspace/frame';
import { askCurrent, loader } from '../../workspace/jobs';
import { slice } from '../../workspace/slices';
import { answersTo, removeRecord, saveRecord, unsent, withUnsent } from '../../workspace/unsent';
import type { UnsentKind, Workspace } from '../../workspace/workspace.types';
import { mergedMeasurements } from '../measurements/merged';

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

/** Sends measurements with those that another phone has taken since this one began. */
async function saveMeasured(workspace: Workspace, id: string, changes: Fields): Promise<void> {
  const stored = await findBrovikClient(workspace.me, id);
  const measurements = mergedMeasurements(
    changes.measuredAfter as BrovikMeasurementEntry[],
    changes.measurements as BrovikMeasurementEntry[],
    stored?.measurements ?? [],
  );
  await upsertBrovikClient(workspace.me, id, { ...changes, measurements });
  // Unless more was measured meanwhile, which is sent next.
  if (unsentChangesOf(workspace, id).measurements !== changes.measurements) return;
  clientBook.change(workspace, ({ clients }) => ({
    clients: clients.map((client) => (client.id === id ? { ...client, measurements } : client)),
  }));
}

/** Only what was changed is sent: another phone may have changed the rest. */
export const clientKind: UnsentKind = {
  name: 'client',
  refusal: 'Client not saved',
  async save(workspace, record) {
    const [id, changes] = [String(record.id), fieldsOf(record.unsent)];
    if (changes.measuredAfter) await saveMeasured(workspace, id, changes);
    else await upsertBrovikClient(workspace.me, id, changes);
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
  inputs: (workspace) => frame.of(workspace).workspaceMode === 'business' && [],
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

const unsentChangesOf = (workspace: Workspace, id: string): Fields => {
  const waiting = unsent
    .of(workspace)
    .changes.find((change) => change.kind === clientKind.name && change.id === id);
  return fieldsOf(fieldsOf(waiting?.record).unsent);
};

/**
 * Changes a client, or adds one. It shows at once. "waiting": it is safe on this phone, and will be
 * sent. Rejects if the server refuses it, with its words. New measurements come with `measuredAfter`: those
 * that were there before.
 */
export async function saveClient(
  workspace: Workspace,
  id: string,
  changes: Fields,
): Promise<'saved' | 'waiting'> {
  const waiting = unsentChangesOf(workspace, id);
  const all = { ...waiting, ...changes };
  // The server still has what the first of them began with.
  if (waiting.measuredAfter) all.measuredAfter = waiting.measuredAfter;
  const stored = findClient(workspace, id);
  // Only new ones come with all that a client needs. An earlier change that waits knows which it is.
  if (!Object.keys(waiting).length) all.isEdit = Boolean(stored) || !changes.name;
  const record = { ...changedClient(stored, id, changes), unsent: all };
  clientBook.change(workspace, ({ clients }) => ({
    clients: stored
      ? clients.map((client) => (client.id === id ? record : client))
      : [record, ...clients],
  }));
  return keepStored(workspace, saveRecord(workspace, clientKind, id, record));
}

/** Their orders stay. */
export async function removeClient(workspace: Workspace, id: string): Promise<'saved' | 'waiting'> {
  clientBook.change(workspace, ({ clients }) => ({
    clients: clients.filter((client) => client.id !== id),
  }));
  return keepStored(workspace, removeRecord(workspace, clientKind, id));
}

/** What the server refuses is undone. */
async function keepStored<Outcome>(workspace: Workspace, saving: Promise<Outcome>) {
  try {
    return await saving;
  } catch (error) {
    void workspace.refresh();
    throw error;
  }
}

import { subscribeToUserAvatarUpdates } from '@/areas/account/profiles/usersRepository';
import { changedClient } from '../../records/people/clients';
import type { Workspace, WorkspaceJob } from '../../workspace/workspace.types';
import { businessHandshakes } from '../handshakes/businessHandshakes';
import { clientBook } from './clientBook';

/** Each needs a channel, and the server allows a phone only a hundred in all. */
const maxFollowed = 40;

function followedPeople(workspace: Workspace): string[] {
  const { pendingClientHandshakes } = businessHandshakes.of(workspace);
  const people = [...pendingClientHandshakes, ...clientBook.of(workspace).clients];
  const accounts = new Set(people.map(({ clientUid }) => clientUid));
  accounts.delete('');
  return [...accounts].slice(0, maxFollowed).sort();
}

/** Shows new pictures of clients at once. All others come when the lists load. */
export const followPortraits: WorkspaceJob = {
  inputs: (workspace) => followedPeople(workspace),
  start: (workspace) =>
    subscribeToUserAvatarUpdates(followedPeople(workspace), (uid, photo) => {
      clientBook.change(workspace, ({ clients }) => ({
        clients: clients.map((client) =>
          client.clientUid === uid ? changedClient(client, client.id, { photo }) : client,
        ),
      }));
      businessHandshakes.change(workspace, ({ pendingClientHandshakes: pending }) => ({
        pendingClientHandshakes: pending.map((handshake) =>
          handshake.clientUid === uid ? { ...handshake, clientAvatar: photo } : handshake,
        ),
      }));
    }),
};

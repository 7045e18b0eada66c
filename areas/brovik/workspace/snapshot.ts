import { repeatable } from '@/base/async';
import { type Fields, fieldsOf } from '@/base/fields';
import { files } from '@/platform/storage/files';
import { workspaceSnapshotKey } from '../storedKeys';
import type { ListedSlice, Workspace } from './workspace.types';

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value);

/** Older versions may have stored something else. Fields that begin with null take anything. */
const isAcceptable = (stored: unknown, initial: unknown): boolean =>
  stored !== undefined &&
  stored !== null &&
  (initial === null || kindOf(stored) === kindOf(initial));

const pick = ({ kept }: ListedSlice, state: unknown): Fields =>
  Object.fromEntries(kept.map((name) => [name, fieldsOf(state)[name]]));

const keptSlices = ({ rooms }: Pick<Workspace, 'rooms'>) =>
  rooms.flatMap(({ slices = [] }) => slices).filter(({ kept }) => kept.length > 0);

/** In milliseconds, before each further try to read an entry. */
const pauses = [50, 500];

async function read(me: string, name: string): Promise<Fields | null> {
  const entry = workspaceSnapshotKey.of(me, name);
  for (const pause of pauses) {
    try {
      return await entry.get();
    } catch {
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
  return entry.get().catch(async (error) => {
    console.warn('[Brovik] snapshot set aside', name, error);
    // Where even this fails, what is typed from now on still counts more than what nobody can read.
    await workspaceSnapshotKey.setAside(me, name).catch(() => {});
    return null;
  });
}

/** Puts back what the phone kept for this person. Never fails. */
export async function restoreSnapshot(workspace: Workspace): Promise<void> {
  await files.restore().catch((error) => console.warn('[Brovik] files are missing', error));
  await Promise.all(
    keptSlices(workspace).map(async (slice) => {
      const stored = await read(workspace.me, slice.name);
      const initial = fieldsOf(slice.initial());
      const accepted = Object.entries(pick(slice, stored)).filter(([name, value]) =>
        isAcceptable(value, initial[name]),
      );
      workspace.store.setState((states) => ({
        [slice.name]: { ...states[slice.name], ...Object.fromEntries(accepted) },
      }));
    }),
  );
}

/** Keeps each slice whenever it has changed. Returns the function that ends this. */
export function keepSnapshot({ me, rooms, store }: Workspace): () => void {
  const ends = keptSlices({ rooms }).map((slice) => {
    const entry = workspaceSnapshotKey.of(me, slice.name);
    const current = () => pick(slice, store.getState()[slice.name]);
    let saved = current();
    const isSaved = () => {
      const now = current();
      return slice.kept.every((name) => now[name] === saved[name]);
    };
    async function write(): Promise<void> {
      if (isSaved()) return;
      saved = current();
      try {
        await entry.set(saved);
      } catch (error) {
        console.warn('[Brovik] snapshot not saved', slice.name, error);
        // The next change of anything tries again.
        saved = {};
      }
    }
    const save = repeatable(write);
    const stop = store.subscribe(() => {
      if (!isSaved()) void save();
    });
    return () => {
      stop();
      // At once: a workspace that is opened next reads after this.
      void write();
    };
  });
  return () => {
    for (const end of ends) end();
  };
}

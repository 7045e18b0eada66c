import { keyedQueue, withDeadline } from '@/base/async';
import { failureOf } from '@/base/failure';
import { type Fields, fieldsOf, isSame } from '@/base/fields';
import { repeatInForeground } from '@/platform/app/repeatInForeground';
import { hasOnlineAccess } from '@/server/access';
import { isTransientNetworkError } from '@/server/requestErrors';
import { joinChanges, withChanges } from '../records/mapping/changes';
import { SessionEnded } from '../records/mapping/session';
import { workspaceAlert } from './alerts';
import { slice } from './slices';
import type { Identified, UnsentKind, Workspace, WorkspaceJob } from './workspace.types';

interface UnsentChange {
  kind: string;
  id: string;
  /** Null: the record was removed. */
  record: Fields | null;
  /** Tells a change from a later one of the same record. */
  key: string;
  /** How people know the record. */
  name?: string;
}

interface RefusedChange extends UnsentChange {
  /** The server's words. */
  reason: string;
  /** Another phone has deleted the record. */
  isGone: boolean;
}

interface UnsentState {
  changes: UnsentChange[];
  /** What people have typed and the server doesn't take, until they have decided what becomes of it. */
  refused: RefusedChange[];
  /** The person wants to decide that later, when they open the workspace again. */
  isPutOff: boolean;
  /** How many the server has answered, by their kind. */
  answered: Readonly<Record<string, number>>;
}

/**
 * Changes that the server hasn't confirmed, oldest first. They are sent again on every occasion.
 * Loaders pass their lists through `withUnsent`, so that no older row takes a change back.
 */
export const unsent = slice<UnsentState>(
  'unsent',
  () => ({ changes: [], refused: [], isPutOff: false, answered: {} }),
  ['changes', 'refused'],
);

/** For the records' loader: see `LoaderRules`. */
export const answersTo =
  ({ name }: UnsentKind) =>
  (workspace: Workspace): number =>
    unsent.of(workspace).answered[name] ?? 0;

const enqueue = keyedQueue();

/** Refusals that the caller of `saveRecord` shows. */
const awaited = new Map<string, unknown>();

const isSameRecord = (
  one: Pick<UnsentChange, 'kind' | 'id'>,
  other: Pick<UnsentChange, 'kind' | 'id'>,
) => one.kind === other.kind && one.id === other.id;

/** What the database says of its own troubles, rather than of the record. */
const troubleCode = /^(08|53|57|58|XX|PGRST0)/;

/** No session, too slow, too often. */
const passingStatuses = [401, 408, 429];

/** Only a real answer of the server ends a change. */
function isRefusal(error: unknown): boolean {
  if (error instanceof SessionEnded || isTransientNetworkError(error)) return false;
  const { name, code, status } = fieldsOf(error);
  const isTrouble = name === 'PostgrestError' && (!code || troubleCode.test(String(code)));
  // Without words of the server, something in between has answered.
  const isFinal = !status || (Number(status) >= 400 && Number(status) < 500);
  return !isTrouble && isFinal && !passingStatuses.includes(Number(status));
}

export const kindOf = ({ rooms }: Workspace, { kind }: UnsentChange): UnsentKind | undefined =>
  rooms.flatMap((room) => room.unsent ?? []).find(({ name }) => name === kind);

async function send(workspace: Workspace, change: UnsentChange): Promise<void> {
  const { kind, id, record } = change;
  const rules = kindOf(workspace, change);
  if (!rules) throw new Error(`Nobody sends a ${kind}.`);
  if (!record) return rules.remove?.(workspace, id);
  const stored = await rules.save(workspace, record);
  // Unless it was changed again meanwhile.
  if (stored && waitingChange(workspace, rules, id) === record)
    showRecord(workspace, rules, stored);
}

function forget(workspace: Workspace, sent: UnsentChange): void {
  unsent.change(workspace, ({ changes, answered }) => ({
    changes: changes.filter(({ key }) => key !== sent.key),
    answered: { ...answered, [sent.kind]: (answered[sent.kind] ?? 0) + 1 },
  }));
}

/** Another phone has deleted the record. */
export function isGone(error: unknown): boolean {
  const { code, status } = fieldsOf(error);
  return code === 'PT404' || status === 404;
}

function reportRefusal(workspace: Workspace, refused: UnsentChange, error: unknown): void {
  const isAwaited = awaited.has(refused.key);
  if (isAwaited) awaited.set(refused.key, error);
  // Who waits for the answer still has the form, unless it goes with the record.
  if (isAwaited && !isGone(error)) return;
  const title = kindOf(workspace, refused)?.refusal ?? 'Not saved';
  const { message: reason } = failureOf(error, 'It could not be saved.');
  if (refused.record && refused.name) {
    // People hear of it at once, also if they have put off others.
    unsent.change(workspace, ({ refused: others }) => ({
      refused: [{ ...refused, reason, isGone: isGone(error) }, ...others],
      isPutOff: false,
    }));
  } else if (!isAwaited) workspaceAlert(workspace, 'error', title, reason);
  // Brings back what the server has.
  void workspace.refresh();
}

/** Sends what waits, in its order, until the network fails. */
export const sendUnsent = (workspace: Workspace): Promise<void> =>
  enqueue(workspace.me, async () => {
    while (workspace.isOpen() && hasOnlineAccess()) {
      const [next] = unsent.of(workspace).changes;
      if (!next) return;
      const refusal = await send(workspace, next).then(
        () => null,
        (error) => ({ error }),
      );
      if (refusal && !isRefusal(refusal.error)) return;
      forget(workspace, next);
      if (refusal) reportRefusal(workspace, next, refusal.error);
    }
  });

/** A bad network fails without being gone, so nothing tells when it is better. In milliseconds. */
const retryInterval = 20_000;

export const retryUnsent: WorkspaceJob = {
  inputs: (workspace) => unsent.of(workspace).changes.length > 0 && [],
  start: (workspace) => repeatInForeground(() => void sendUnsent(workspace), retryInterval),
};

/** Whether the server hasn't got a record as it is on this phone. */
export const isWaiting =
  ({ name }: UnsentKind, recordId: string) =>
  (now: UnsentState): boolean =>
    now.changes.some(({ kind, id }) => kind === name && id === recordId);

/** How long people look at a spinner on a bad network. Sending goes on. */
const patience = 5000;

/** What was changed of a record and hasn't arrived yet. Null if it was removed. */
export const waitingChange = (
  workspace: Workspace,
  { name }: Pick<UnsentKind, 'name'>,
  recordId: string,
): Fields | null | undefined =>
  unsent.of(workspace).changes.find(({ kind, id }) => kind === name && id === recordId)?.record;

const shownRecord = <Item extends Identified>(
  workspace: Workspace,
  { list }: UnsentKind<Item>,
  recordId: string,
) => list?.of(workspace).find(({ id }) => id === recordId);

/** Shows a record in its list, in place of its earlier state. A new one comes first. */
export function showRecord<Item extends Identified>(
  workspace: Workspace,
  { list }: UnsentKind<Item>,
  shown: Item,
): void {
  const records = list?.of(workspace) ?? [];
  const isKnown = records.some(({ id }) => id === shown.id);
  const changed = records.map((record) => (record.id === shown.id ? shown : record));
  list?.set(workspace, isKnown ? changed : [shown, ...changed]);
}

const hideRecord = (workspace: Workspace, { list }: UnsentKind, hidden: string): void =>
  list?.set(
    workspace,
    list.of(workspace).filter(({ id }) => id !== hidden),
  );

/** What waited before somebody added what the server refuses: nobody has it in a form any more. */
function waitAgain(workspace: Workspace, earlier: UnsentChange, record: Fields): void {
  unsent.change(workspace, ({ changes }) => {
    const later = changes.find((each) => isSameRecord(each, earlier));
    if (!later) return { changes: [earlier, ...changes] };
    const joined = later.record && { ...later, record: joinChanges(record, later.record) };
    return { changes: changes.map((each) => (each === later && joined ? joined : each)) };
  });
  void sendUnsent(workspace);
}

/** Shows a change, and sends it when it can. What the server refuses at once is taken back. */
async function change<Item extends Identified>(
  workspace: Workspace,
  kind: UnsentKind<Item>,
  id: string,
  shown: Item | null,
  record: Fields | null,
): Promise<'saved' | 'waiting'> {
  const before = shownRecord(workspace, kind, id);
  const show = (state: Item | null | undefined) =>
    state ? showRecord(workspace, kind, state) : hideRecord(workspace, kind, id);
  show(shown);
  const named = shown ?? before;
  const added = {
    ...{ kind: kind.name, id, key: `${Date.now()}-${Math.random()}` },
    name: named && kind.nameOf?.(named),
  };
  const earlier = unsent.of(workspace).changes.find((each) => isSameRecord(each, added));
  const joined = earlier?.record && record ? joinChanges(earlier.record, record) : record;
  unsent.change(workspace, ({ changes }) => ({
    changes: [
      ...changes.filter((each) => !isSameRecord(each, added)),
      { ...added, record: joined },
    ],
  }));
  awaited.set(added.key, null);
  await withDeadline(sendUnsent(workspace), patience, 'Still sending').catch(() => {});
  const refusal = awaited.get(added.key);
  awaited.delete(added.key);
  if (refusal) {
    if (isSame(shownRecord(workspace, kind, id), shown)) show(before);
    if (earlier?.record && record && !isGone(refusal))
      waitAgain(workspace, earlier, earlier.record);
    throw refusal;
  }
  const stillWaits = unsent.of(workspace).changes.some(({ key }) => key === added.key);
  return stillWaits ? 'waiting' : 'saved';
}

interface Saving<Item> {
  /** What the record was made from. By default: the record as it shows, if it does. */
  before?: Item | null;
  /** What `save` has to know beside the record. */
  along?: Fields;
  /** By default: what differs from `before`. */
  changedFields?: string[];
}

/**
 * Shows a record and saves it for good: only what differs from `before`, as other phones may have changed the
 * rest since. "waiting": it is safe on this phone, and will be sent. Rejects if the server refuses it, with its
 * words; then the record is again as it was.
 */
export function saveRecord<Item extends Identified>(
  workspace: Workspace,
  kind: UnsentKind<Item>,
  record: Item,
  { before, along, ...known }: Saving<Item> = {},
): Promise<'saved' | 'waiting'> {
  const stored = shownRecord(workspace, kind, record.id);
  const changedFields = known.changedFields ?? kind.changesOf?.(before ?? stored ?? null, record);
  const shown =
    stored && changedFields ? withChanges(stored, { ...record, changedFields }) : record;
  const sent = { ...(shown as object), ...along, changedFields };
  return change(workspace, kind, record.id, shown, sent);
}

export const removeRecord = <Item extends Identified>(
  workspace: Workspace,
  kind: UnsentKind<Item>,
  id: string,
): Promise<'saved' | 'waiting'> => change(workspace, kind, id, null, null);

/** The server's records with the changes that it hasn't got yet. New ones come first. */
export function withUnsent<Item extends { id: string }>(
  workspace: Workspace,
  kind: UnsentKind,
  loaded: readonly Item[],
): Item[] {
  const changes = new Map(
    unsent
      .of(workspace)
      .changes.filter((each) => each.kind === kind.name)
      .map(({ id, record }) => [id, record as Item | null]),
  );
  if (!changes.size) return [...loaded];
  const known = new Set(loaded.map(({ id }) => id));
  const added = [...changes].filter(([id]) => !known.has(id)).map(([, record]) => record);
  const current = loaded
    .filter(({ id }) => changes.get(id) !== null)
    .map((item) => withChanges(item, changes.get(item.id) ?? item));
  return [...added.filter((record) => record !== null), ...current];
}

import { type Fields, fieldsOf } from '@/base/fields';
import { TAILORING_API } from '@/config/tailoring';
import {
  type RecordCall,
  type RecordOperation,
  recordOf,
  recordOperations,
  recordPath,
} from '@/contract/tailoringRecords';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import { SessionEnded } from './session';

/** The operations that this build asks for. */
const operations = Object.entries(recordOperations)
  .filter(([name]) => TAILORING_API[name as keyof typeof recordOperations])
  .flatMap(([, group]) => Object.entries<RecordOperation>(group));

const signedInId = (): string => useAppStore.getState().user?.ovUserId?.trim() ?? '';

const without = (fields: Fields, ...names: string[]): Fields =>
  Object.fromEntries(Object.entries(fields).filter(([name]) => !names.includes(name)));

/** Whether both say the same, with some value for each ":name" of the pattern. Notes these. */
function fits(pattern: unknown, value: unknown, named: Fields): boolean {
  if (typeof pattern === 'string' && pattern.startsWith(':')) {
    const name = pattern.slice(1);
    if (!(name in named)) named[name] = value;
    return named[name] === value;
  }
  if (typeof pattern !== 'object' || pattern === null) return pattern === value;
  const given: Fields = Object(value);
  return (
    Object.keys(pattern).length === Object.keys(given).length &&
    Object.entries(pattern).every(([name, part]) => fits(part, given[name], named))
  );
}

/** What to ask if the operation does the same as the call. */
function requestOf(operation: RecordOperation, call: RecordCall): Fields | null {
  const { takesRow, record, outdated, adds, ...pattern } = operation;
  const named: Fields = { me: signedInId() };
  if (!('save' in pattern && 'save' in call)) {
    return fits(pattern, call, named) ? without(named, 'me') : null;
  }
  const known = Object.keys(pattern.row);
  const row = Object.fromEntries(known.map((name) => [name, call.row[name]]));
  if (!fits(pattern, { ...call, row }, named)) return null;
  const others = without(call.row, ...known);
  return {
    ...(takesRow && others),
    ...(record && recordOf(others, record)),
    ...without(named, 'me'),
  };
}

/**
 * Returns the function that has the API service do what is wanted, and takes what else the request should
 * say. Null if this is done in the table itself.
 */
export function serviceFor<Reply>(call: RecordCall): ((more?: Fields) => Promise<Reply>) | null {
  for (const [name, operation] of operations) {
    const request = requestOf(operation, call);
    if (request) return (more) => run(name, operation, { ...request, ...more }) as Promise<Reply>;
  }
  return null;
}

async function run(name: string, operation: RecordOperation, request: Fields): Promise<unknown> {
  const me = signedInId();
  if (operation.outdated) request.expectedUpdatedAt = await versionFor(operation, me);
  const reply = await ask(recordPath(name), request).catch((error) => {
    const hasEnded = error instanceof ServerRefusal && error.status === 401;
    throw hasEnded ? new SessionEnded() : error;
  });
  if (signedInId() !== me) throw new SessionEnded('Account changed.');
  if ('find' in operation) noteVersion(operation.find, me, reply);
  if ('save' in operation) noteVersion(operation.save, me, reply);
  const { record } = operation;
  if (!record || !('list' in operation)) return reply;
  return (reply as Fields[]).map((each) => ({ [record]: each }));
}

/** When the row of a person was stored that this phone has seen last, by table. */
const versions = new Map<string, unknown>();

const noteVersion = (table: string, me: string, row: unknown) =>
  versions.set(`${table} ${me}`, fieldsOf(row).updated_at ?? null);

async function versionFor(operation: RecordOperation, me: string): Promise<unknown> {
  if (!('save' in operation)) return null;
  const { save: table, key } = operation;
  const name = `${table} ${me}`;
  // What was entered before a restart is sent before anything is loaded.
  if (!versions.has(name)) await serviceFor({ find: table, where: { [key]: me } })?.();
  return versions.get(name);
}

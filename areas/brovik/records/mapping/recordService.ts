import { type Fields, fieldsOf } from '@/base/fields';
import { TAILORING_API } from '@/config/tailoring';
import type { ApiPath } from '@/contract/api';
import {
  fieldOf,
  type RecordCall,
  type RecordOperation,
  type Rows,
  recordOf,
  recordOperations,
  recordPath,
} from '@/contract/tailoringRecords';
import { ask } from '@/server/ask';
import { ServerRefusal } from '@/server/requestErrors';
import { useAppStore } from '@/store/appStore';
import { SessionEnded } from './session';

/** What people read if the service gives no reason: by the status of its answer, or else the usual one. */
type Failures = Readonly<Record<number, string>> & { usual: string };

const failures = {
  BM_OWNER_READ_API_ENABLED: { usual: 'Brovik Manager data is temporarily unavailable.' },
  BM_ORDER_API_ENABLED: {
    404: 'Order unavailable.',
    409: 'Order action conflicts with its current state. Refresh and try again.',
    usual: 'Order update unavailable. Please try again.',
  },
  BM_JOB_API_ENABLED: {
    404: 'Recipient business unavailable.',
    409: 'Request already exists or its current state does not allow this action.',
    usual: 'Job request update failed. Please try again.',
  },
  BM_B2B_API_ENABLED: {
    409: 'Relationship changed. Refresh and try again.',
    usual: 'B2B operation unavailable.',
  },
  BM_INVOICE_API_ENABLED: { usual: 'Invoice records unavailable.' },
  BM_RECEIPT_API_ENABLED: { usual: 'Receipt history unavailable.' },
  BM_STAFF_API_ENABLED: { usual: 'Staff synchronization unavailable.' },
  BM_CATALOGUE_API_ENABLED: { usual: 'Catalogue update unavailable.' },
  BM_MEASUREMENT_API_ENABLED: { usual: 'Measurement synchronization unavailable.' },
  BM_INVENTORY_API_ENABLED: {
    404: 'Material or related order is unavailable.',
    409: 'Stock operation conflicts with the current quantity or identifier. Refresh and try again.',
    usual: 'Inventory service unavailable. Please try again.',
  },
} satisfies Record<string, Failures>;

const customerFailures: Failures = {
  409: 'This contact identifier is already in use.',
  usual: 'Brovik Manager customer update failed. Please try again.',
};

/** Of operations that say it in words of their own. */
const ownFailures: Readonly<Record<string, Failures | undefined>> = {
  [recordPath('POST my-profile').path]: {
    409: 'This shop identifier is already registered. Check your Business Profile.',
    usual: 'Business Profile was not saved. Please try again.',
  },
  [recordPath('POST customer-save').path]: customerFailures,
  [recordPath('POST customer-remove').path]: customerFailures,
};

/** A kind of record, by its switch. */
type Kind = keyof typeof failures;

/** What people read if the service answers with other records than those that were asked for. */
const mismatches: Partial<Record<Kind, string>> = {
  BM_B2B_API_ENABLED: 'B2B response outside scope.',
  BM_INVOICE_API_ENABLED: 'Invoice response outside scope.',
  BM_RECEIPT_API_ENABLED: 'Receipt response outside scope.',
  BM_STAFF_API_ENABLED: failures.BM_STAFF_API_ENABLED.usual,
  BM_CATALOGUE_API_ENABLED: 'Catalogue response ownership mismatch.',
  BM_MEASUREMENT_API_ENABLED: 'Measurement response ownership or revision mismatch.',
};

/** The operations that this build asks for. */
const operations = Object.entries(recordOperations).flatMap(([kind, group]) =>
  Object.entries<RecordOperation>(TAILORING_API[kind as Kind] ? group : {}).map(
    ([name, operation]) => ({ kind: kind as Kind, name, operation }),
  ),
);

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

/** What to ask if the operation does the same as the call. The server itself notes when. */
function requestOf(operation: RecordOperation, call: RecordCall): Fields | null {
  const { takesRow, record, outdated, adds, byName, ...pattern } = operation;
  if (byName) return null;
  const named: Fields = { me: signedInId() };
  if ('change' in call) {
    const changes = without(call.changes, 'updated_at');
    return fits(pattern, { ...call, changes }, named) ? without(named, 'me') : null;
  }
  if (!('save' in pattern && 'save' in call)) {
    return fits(pattern, call, named) ? without(named, 'me') : null;
  }
  const known = Object.keys(pattern.row);
  const row = Object.fromEntries(known.map((name) => [name, call.row[name]]));
  if (!fits(pattern, { ...call, row }, named)) return null;
  const others = without(call.row, ...known, 'updated_at');
  return {
    ...(takesRow && others),
    ...(record && recordOf(others, record)),
    ...without(named, 'me'),
  };
}

const hasValues = ({ where = {}, either }: Rows, row: Fields): boolean => {
  // Some operations return the app's own records, which name their fields in another way.
  const valueOf = (column: string) => row[column] ?? row[fieldOf(column.replace(/.*->>/, ''))];
  return (
    Object.entries(where).every(([column, value]) => valueOf(column) === value) &&
    (!either || either.columns.some((column) => valueOf(column) === either.is))
  );
};

/** Fails if the service has answered with other rows than those that were asked for. */
export function requireRows(kind: Kind, rows: unknown, wanted: Rows): void {
  const areWanted =
    Array.isArray(rows) && rows.every((row) => row === null || hasValues(wanted, fieldsOf(row)));
  if (!areWanted && mismatches[kind]) throw new Error(mismatches[kind]);
}

const rowsOf = (call: RecordCall): Rows => {
  if (!('save' in call)) return call;
  const keys = call.key.split(',').filter((column) => column in call.row);
  return { where: Object.fromEntries(keys.map((column) => [column, call.row[column]])) };
};

/**
 * Returns the function that has the API service do what is wanted, and takes what else the request should
 * say. Null if this is done in the table itself.
 */
export function serviceFor<Reply>(call: RecordCall): ((more?: Fields) => Promise<Reply>) | null {
  for (const { kind, name, operation } of operations) {
    const request = requestOf(operation, call);
    if (!request) continue;
    return async (more) => {
      const reply = await askService(kind, recordPath(name), { ...request, ...more });
      if (!('remove' in call)) requireRows(kind, 'list' in call ? reply : [reply], rowsOf(call));
      const { record } = operation;
      const isOfRecords = record && 'list' in operation;
      const rows = isOfRecords ? (reply as Fields[]).map((each) => ({ [record]: each })) : reply;
      return rows as Reply;
    };
  }
  return null;
}

/** For what the service does differently from the tables. */
export async function askService<Request extends object, Reply>(
  kind: Kind,
  path: ApiPath<Request, Reply>,
  request: Request,
): Promise<Reply> {
  if (!TAILORING_API[kind]) throw new Error('Authorized BM account required.');
  const me = signedInId();
  const own = path.method === 'POST' ? ownFailures[path.path] : undefined;
  const words: Failures = own ?? failures[kind];
  const options = { failure: (status: number) => words[status] ?? words.usual };
  const reply = await ask(path as ApiPath<object, Reply>, request, options).catch((error) => {
    const hasEnded = error instanceof ServerRefusal && error.status === 401;
    throw hasEnded ? new SessionEnded() : error;
  });
  if (signedInId() !== me) throw new SessionEnded('Account changed.');
  return reply;
}

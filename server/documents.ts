import { persistent } from '@/base/async';
import { mayPass, notAllowedCode } from '@/base/failure';
import { type Fields, fieldsOf, firstOf, timeOf } from '@/base/fields';
import { randomLetters } from '@/base/randomLetters';
import { supabase } from './client';
import { watchRows } from './watchRows';

/** A row of a table that is used as a collection of documents. */
interface StoredDocument {
  id: string;
  data(): Fields;
}

export interface DocumentSnapshot extends StoredDocument {
  exists: boolean;
}

export interface QuerySnapshot {
  empty: boolean;
  docs: StoredDocument[];
}

type Operator = '==' | 'array-contains' | 'in';
type OnError = (error: unknown) => void;

/** The name of the filter in the database's address, and its value there. */
const filters: Record<Operator, (value: unknown) => [string, string]> = {
  '==': (value) => ['eq', String(value)],
  // Lists are stored as JSON.
  'array-contains': (value) => ['cs', JSON.stringify([value])],
  in: (values) => ['in', `(${[values].flat().map((value) => JSON.stringify(String(value)))})`],
};

/** The only one without `updated_at`. */
const invitations = 'orvanta_invitations';

const toDocument = (row: unknown): StoredDocument => {
  const fields = fieldsOf(row);
  return { id: String(fields.id ?? ''), data: () => fields };
};

const newId = (table: string) => `${table}_${Date.now()}_${randomLetters()}`;

function toRow(table: string, fields: Fields, storedMetadata: object = {}): Fields {
  const changed = timeOf(firstOf(fields, 'updated_at', 'updatedAt'));
  return {
    ...fields,
    ...(table !== invitations && {
      updated_at: new Date(Number.isNaN(changed) ? Date.now() : changed).toISOString(),
    }),
    metadata: {
      ...storedMetadata,
      ...fieldsOf(fields.metadata),
      ...(fields.createdAt ? { createdAt: fields.createdAt } : {}),
      ...(fields.updatedAt ? { updatedAt: fields.updatedAt } : {}),
    },
  };
}

/** In milliseconds: how long the first load waits for the feed, after which it would be needed again. */
const patience = 1000;

/** With more changes at once, all rows are loaded: the ids have to fit into an address. */
const mostAskedFor = 50;

/**
 * Delivers what `load` finds, now and after each change of the table. It gets the ids of the rows that
 * have changed, or null where any may have. Returns the end of it.
 */
export function followTable<Found>(
  table: string,
  name: string,
  load: (changed: readonly string[] | null) => Promise<Found>,
  onNext: (found: Found) => void,
  onError: OnError,
): () => void {
  let isActive = true;
  let changed: Set<string> | null = null;
  const { run: refresh, stop: stopLoading } = persistent(async () => {
    const ids = changed && changed.size <= mostAskedFor ? [...changed] : null;
    changed = new Set();
    try {
      const found = await load(ids);
      if (isActive) onNext(found);
    } catch (error) {
      changed = null;
      if (isActive) onError(error);
      if (mayPass(error)) throw error;
    }
  }, `[Rows] ${table} not loaded`);
  function reload(): void {
    clearTimeout(timer);
    changed = null;
    void refresh();
  }
  const timer = setTimeout(reload, patience);
  const stop = watchRows({
    name,
    tables: { [table]: '' },
    onChange(_event, { id }) {
      // Nobody tells which row was deleted.
      if (id === undefined) return reload();
      changed?.add(String(id));
      void refresh();
    },
    onGap: reload,
  });
  return () => {
    isActive = false;
    clearTimeout(timer);
    stopLoading();
    stop();
  };
}

const notAllowed = () =>
  Object.assign(new Error('You may not change this.'), { code: notAllowedCode });

function documentOf(table: string, id: string) {
  const read = async (): Promise<DocumentSnapshot> => {
    const { data } = await supabase.from(table).select().eq('id', id).maybeSingle().throwOnError();
    return { ...toDocument(data), id, exists: data !== null };
  };
  return {
    /** Writes the given fields, and the given keys of `metadata`. Everything else stays. */
    async set(fields: Fields, _options: { merge: true }): Promise<void> {
      const stored = await read();
      const row = toRow(table, fields, fieldsOf(stored.data().metadata));
      if (!stored.exists) {
        await supabase
          .from(table)
          .insert({ ...row, id })
          .throwOnError();
        return;
      }
      const changed = await supabase
        .from(table)
        .update(row)
        .eq('id', id)
        .select('id')
        .throwOnError();
      // The database skips rows that one may read but not change, without an error.
      if (!changed.data.length) throw notAllowed();
    },
    onSnapshot: (onNext: (found: DocumentSnapshot) => void, onError: OnError) =>
      followTable(table, `sb_doc_${table}_${id}`, read, onNext, onError),
  };
}

interface Condition {
  field: string;
  op: Operator;
  value: unknown;
}

function queryOf(table: string, conditions: Condition[]) {
  const get = async (): Promise<QuerySnapshot> => {
    const query = supabase.from(table).select();
    for (const { field, op, value } of conditions) query.filter(field, ...filters[op](value));
    // The server cuts very long lists.
    if (table !== invitations) query.order('updated_at', { ascending: false });
    const { data } = await query.throwOnError();
    return { empty: !data.length, docs: data.map(toDocument) };
  };
  const where = (field: string, op: Operator, value: unknown) =>
    queryOf(table, [...conditions, { field, op, value }]);
  return {
    where,
    get,
    onSnapshot(onList: (found: QuerySnapshot) => void, onError: OnError): () => void {
      let known: StoredDocument[] = [];
      // Long lists are loaded once, and then only what is new in them.
      const load = async (changed: readonly string[] | null): Promise<QuerySnapshot> => {
        const { docs } = await (changed ? where('id', 'in', changed) : { get }).get();
        const kept = changed ? known.filter(({ id }) => !changed.includes(id)) : [];
        known = [...kept, ...docs];
        return { empty: !known.length, docs: known };
      };
      const name = `${conditions.length ? 'sb_query' : 'sb_collection'}_${table}`;
      return followTable(table, name, load, onList, onError);
    },
  };
}

/**
 * Tables as collections of documents, for records that are read whole and changed field by field:
 *
 *     const finance = sbSupabase().collection('orvanta_global_settings').doc('finance');
 *     await finance.set({ currency: 'NGN' }, { merge: true });
 */
export const sbSupabase = () => ({
  collection: (table: string) => ({
    ...queryOf(table, []),
    doc: (id: string) => documentOf(table, id),
    async add(fields: Fields): Promise<StoredDocument> {
      const row = { ...toRow(table, fields), id: fields.id || newId(table) };
      const { data } = await supabase.from(table).insert(row).select().single().throwOnError();
      return toDocument(data);
    },
  }),
});

import { PGlite } from '@electric-sql/pglite';
import { pg_trgm } from '@electric-sql/pglite/contrib/pg_trgm';
import { pgcrypto } from '@electric-sql/pglite/contrib/pgcrypto';
import { uuid_ossp } from '@electric-sql/pglite/contrib/uuid_ossp';

import { applySchema, type Schema } from './schema/schema';

/** Opens or creates the data in a directory, and applies the schema. */
export async function openPostgres(directory: string, schema: Schema): Promise<PGlite> {
  const postgres = await PGlite.create({
    dataDir: directory,
    extensions: { pg_trgm, pgcrypto, uuid_ossp },
  });
  await applySchema(postgres, schema);
  checkValues(postgres);
  return postgres;
}

/**
 * Rejects values that can't be serialized. The library would stop in the middle of a message, which
 * breaks the connection for all later queries.
 */
function checkValues({ serializers }: PGlite): void {
  for (const [type, serialize] of Object.entries(serializers)) {
    serializers[type] = (value) => {
      const text: unknown = attempt(() => serialize(value));
      if (typeof text === 'string') return text;
      throw Object.assign(new Error('A value does not fit its type.'), { code: '22P02' });
    };
  }
}

function attempt(write: () => unknown): unknown {
  try {
    return write();
  } catch {
    return undefined;
  }
}

/*
 * Stores a tiny film as the given person, then inserts the evidence row that points to it. The
 * upload comes first, so a failed one leaves no row without a file.
 */
import type { Fields } from '@/base/fields';
import type { Person } from './server';

/**
 * Shared by all calls, so that a second film of one person goes to `<id>/2.mp4` and not over the
 * first.
 */
let taken = 0;

/** Uploads and registers a film of an order or a sale. Returns its id. */
export async function takeFilm(
  { id, client }: Person,
  evidence_type: string,
  of: { order_id?: unknown; market_agreement_id?: unknown; return_id?: unknown },
): Promise<string> {
  taken += 1;
  const storage_path = `${id}/${taken}.mp4`;
  const bucket = client.storage.from('brovik-evidence');
  const { error } = await bucket.upload(storage_path, Buffer.from('film'));
  if (error) throw error;
  const film: Fields = {
    ...of,
    ...{ transaction_type: of.order_id ? 'order' : 'market', evidence_type, storage_path },
    ...{ seller_uid: id, created_by_uid: id, file_hash: 'd41d' },
  };
  const { data } = await client
    .from('brovik_transaction_evidence')
    .insert(film)
    .select()
    .single()
    .throwOnError();
  return data.id as string;
}

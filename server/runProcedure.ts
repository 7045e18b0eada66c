import type { ArgumentsOf, Procedure, SqlParameters } from '@/contract/procedures';
import { supabase } from './client';
import { requireOrvantaSessionToken } from './headers';
import { ServerRefusal } from './requestErrors';

/** Runs a procedure of `contract/` in the database. The session is added if it needs one. */
export async function runProcedure<Parameters extends SqlParameters, Result>(
  { name, parameters }: Procedure<Parameters, Result>,
  given: Omit<ArgumentsOf<Parameters>, 'p_session_token'>,
): Promise<Result> {
  const session = 'p_session_token' in parameters && {
    p_session_token: requireOrvantaSessionToken(),
  };
  const { data, error } = await supabase.rpc(name, { ...session, ...given });
  if (error) throw new ServerRefusal(error.message, error.code);
  return data as Result;
}

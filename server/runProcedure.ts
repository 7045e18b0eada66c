import type { ArgumentsOf, Procedure, SqlParameters } from '@/contract/procedures';
import { supabase } from './client';
import { ServerRefusal } from './requestErrors';
import { requireOrvantaSessionToken } from './sessionToken';

interface RunOptions {
  /** Of another session than the signed-in person's. */
  token?: string;
  /** Cancels the request. */
  signal?: AbortSignal;
}

/** Runs a procedure of `contract/` in the database. The session is added if it needs one. */
export async function runProcedure<Parameters extends SqlParameters, Result>(
  { name, parameters }: Procedure<Parameters, Result>,
  given: Omit<ArgumentsOf<Parameters>, 'p_session_token'>,
  { token, signal }: RunOptions = {},
): Promise<Result> {
  const session = 'p_session_token' in parameters && {
    p_session_token: token ?? requireOrvantaSessionToken(),
  };
  const run = supabase.rpc(name, { ...session, ...given });
  const { data, error } = await (signal ? run.abortSignal(signal) : run);
  if (error) throw new ServerRefusal(error.message, error.code);
  return data as Result;
}

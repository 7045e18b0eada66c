/** The SQL types of parameters, with the app's type for each. */
interface SqlValues {
  boolean: boolean;
  integer: number;
  bigint: number;
  numeric: number;
  text: string;
  uuid: string;
  'timestamp with time zone': string;
  jsonb: unknown;
  'text[]': readonly string[];
  'uuid[]': readonly string[];
}

export type SqlParameters = Record<`p_${string}`, keyof SqlValues>;

/** An SQL function that phones call. A test compares its name and parameters with the database. */
export interface Procedure<Parameters extends SqlParameters, Result> {
  name: string;
  parameters: Parameters;
  /** For types only. */
  result?: Result;
}

export type ArgumentsOf<Parameters extends SqlParameters> = {
  [Name in keyof Parameters]: SqlValues[Parameters[Name] & keyof SqlValues] | null;
};

/** `procedure('name', { p_id: 'uuid' }).returns<Row[]>()` */
export const procedure = <const Parameters extends SqlParameters>(
  name: string,
  parameters: Parameters,
) => ({
  returns: <Result>(): Procedure<Parameters, Result> => ({ name, parameters }),
});

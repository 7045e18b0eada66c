import { boolean, nullish, string } from 'decoders';

/** Without spaces around it; "" where there is none. For what must be there, take `string`. */
export const text = nullish(string, '').transform((value) => value.trim());

/** False where it is missing. */
export const flag = nullish(boolean, false);

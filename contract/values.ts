import { boolean, type Decoder, nullish, pojo, string } from 'decoders';

/** Without spaces around it; "" where there is none. For what must be there, take `string`. */
export const text = nullish(string, '').transform((value) => value.trim());

/** False where it is missing. */
export const flag = nullish(boolean, false);

/** For objects that have a check of their own elsewhere: their type is the sender's word. */
export const objectOf = <Value extends object>() => pojo as Decoder<unknown> as Decoder<Value>;

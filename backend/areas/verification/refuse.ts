/*
 * Builds the refusal with status 400; the caller has to throw it.
 */
import { Refusal } from '../area';

export const refuse = (message: string) => new Refusal(400, 'not_accepted', message);

/*
 * Hands the name "Mirel" to the shared Later component.
 */
import { Later } from '../later/Later';

export const Mirel = () => <Later screen="Mirel" />;

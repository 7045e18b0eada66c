/*
 * Passes its own name to Later, which supplies everything shown.
 */
import { Later } from '../later/Later';

export const InAppScreen = () => <Later screen="InAppScreen" />;

/*
 * Leaves its whole display to Later, passing only its own name.
 */
import { Later } from '../later/Later';

export const GroupSeclusionScreen = () => <Later screen="GroupSeclusionScreen" />;

/*
 * Hands the name "MirelProfile" to the shared Later component.
 */
import { Later } from '../later/Later';

export const MirelProfile = () => <Later screen="MirelProfile" />;

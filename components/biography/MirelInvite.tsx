/*
 * Hands the name "MirelInvite" to the shared Later component.
 */
import { Later } from '../later/Later';

export const MirelInvite = () => <Later screen="MirelInvite" />;

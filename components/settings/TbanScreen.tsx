/*
 * Takes no props and lets Later render under its name.
 */
import { Later } from '../later/Later';

export const TbanScreen = () => <Later screen="TbanScreen" />;

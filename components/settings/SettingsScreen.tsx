/*
 * Contains no settings itself; Later receives the name and renders.
 */
import { Later } from '../later/Later';

export const SettingsScreen = () => <Later screen="SettingsScreen" />;

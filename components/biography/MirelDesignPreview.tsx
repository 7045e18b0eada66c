/*
 * Hands the name "MirelDesignPreview" to the shared Later component.
 */
import { Later } from '../later/Later';

export const MirelDesignPreview = () => <Later screen="MirelDesignPreview" />;

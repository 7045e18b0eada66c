/*
 * Hands the name "BcgNativeEditor" to the shared Later component.
 */
import { Later } from '../later/Later';

export const BcgNativeEditor = () => <Later screen="BcgNativeEditor" />;

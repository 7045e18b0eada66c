/*
 * Hands the name "Attestation" to the shared Later component.
 */
import { Later } from '../later/Later';

export const Attestation = () => <Later screen="Attestation" />;

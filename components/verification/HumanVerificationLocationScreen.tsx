/*
 * Passes the location screen's name to Later, which renders everything.
 */
import { Later } from '../later/Later';

export const HumanVerificationLocationScreen = () => (
  <Later screen="HumanVerificationLocationScreen" />
);

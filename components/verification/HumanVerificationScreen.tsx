/*
 * Leaves the whole screen to Later, giving it the name.
 */
import { Later } from '../later/Later';

export const HumanVerificationScreen = () => <Later screen="HumanVerificationScreen" />;

/*
 * Hands its own name to Later and renders what that returns.
 */
import { Later } from '../later/Later';

export const GroupInvitationScreen = () => <Later screen="GroupInvitationScreen" />;

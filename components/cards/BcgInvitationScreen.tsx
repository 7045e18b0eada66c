/*
 * Hands the name "BcgInvitationScreen" to the shared Later component.
 */
import { Later } from '../later/Later';

export const BcgInvitationScreen = () => <Later screen="BcgInvitationScreen" />;

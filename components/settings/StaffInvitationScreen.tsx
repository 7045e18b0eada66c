/*
 * Reads no invitation; it only gives Later its own name.
 */
import { Later } from '../later/Later';

export const StaffInvitationScreen = () => <Later screen="StaffInvitationScreen" />;

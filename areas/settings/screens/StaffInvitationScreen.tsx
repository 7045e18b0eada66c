import { Later } from '@/navigation/later/Later';

export const StaffInvitationScreen = () => <Later screen="StaffInvitationScreen" />;

import { Later } from '@/navigation/later/Later';

export const GroupInvitationScreen = () => <Later screen="GroupInvitationScreen" />;

import { Later } from '@/navigation/later/Later';

export const BcgInvitationScreen = () => <Later screen="BcgInvitationScreen" />;

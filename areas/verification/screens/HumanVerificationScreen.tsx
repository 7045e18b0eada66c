import { Later } from '@/navigation/later/Later';

export const HumanVerificationScreen = () => <Later screen="HumanVerificationScreen" />;

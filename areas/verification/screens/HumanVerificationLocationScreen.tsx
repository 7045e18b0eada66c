import { Later } from '@/navigation/later/Later';

export const HumanVerificationLocationScreen = () => (
  <Later screen="HumanVerificationLocationScreen" />
);

import { Later } from '@/navigation/later/Later';

export const HumanVerificationDocumentsScreen = () => (
  <Later screen="HumanVerificationDocumentsScreen" />
);

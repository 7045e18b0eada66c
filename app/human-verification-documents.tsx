export { HumanVerificationDocumentsScreen as default } from '@/areas/verification/screens/HumanVerificationDocumentsScreen';

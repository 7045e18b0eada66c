export { HumanVerificationDocumentsScreen as default } from '@/components/verification/HumanVerificationDocumentsScreen';

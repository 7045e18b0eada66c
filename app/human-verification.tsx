export { HumanVerificationScreen as default } from '@/areas/verification/screens/HumanVerificationScreen';

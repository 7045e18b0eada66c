export { HumanVerificationLocationScreen as default } from '@/areas/verification/screens/HumanVerificationLocationScreen';

export { HumanVerificationLocationScreen as default } from '@/components/verification/HumanVerificationLocationScreen';

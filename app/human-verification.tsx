export { HumanVerificationScreen as default } from '@/components/verification/HumanVerificationScreen';

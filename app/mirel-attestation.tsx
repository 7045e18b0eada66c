export { Attestation as default } from '@/areas/biography/screens/Attestation';

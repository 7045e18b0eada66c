export { Attestation as default } from '@/components/biography/Attestation';

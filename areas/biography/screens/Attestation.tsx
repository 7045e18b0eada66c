import { Later } from '@/navigation/later/Later';

export const Attestation = () => <Later screen="Attestation" />;

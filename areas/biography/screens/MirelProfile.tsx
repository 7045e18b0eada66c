import { Later } from '@/navigation/later/Later';

export const MirelProfile = () => <Later screen="MirelProfile" />;

import { Later } from '@/navigation/later/Later';

export const MirelInvite = () => <Later screen="MirelInvite" />;

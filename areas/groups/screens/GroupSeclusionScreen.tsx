import { Later } from '@/navigation/later/Later';

export const GroupSeclusionScreen = () => <Later screen="GroupSeclusionScreen" />;

import { Later } from '@/navigation/later/Later';

export const TbanScreen = () => <Later screen="TbanScreen" />;

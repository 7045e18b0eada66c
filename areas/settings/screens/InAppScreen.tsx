import { Later } from '@/navigation/later/Later';

export const InAppScreen = () => <Later screen="InAppScreen" />;
